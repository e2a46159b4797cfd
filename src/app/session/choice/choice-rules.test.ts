import { describe, expect, it } from 'vitest';
import type { CatalogCardTerminal, CatalogTerminal } from '../../../store/catalogue/records';
import { hubResumeSession, sessionShortcut, type ShortcutState } from './automatic-choice';
import { changeBlockedReason, confirmBlockedReason, LOCATION_GONE_REASON } from './blocked-reasons';
import { cardTerminalRow } from './card-terminal';
import { hubMovedAway, sessionChangeGesture } from './hub-choice';

const only: ShortcutState = {
  catalogue: 'applied',
  businessCount: 1,
  locationIds: ['porto'],
  terminalIds: ['c1'],
  menuIds: ['sera'],
  handheld: false,
  cardChoiceOpen: false,
  tillUsable: true,
};
const session = { locationId: 'porto', terminalId: 'c1', menuId: 'sera' };

describe('what opens without a question', () => {
  it.each<[string, Partial<ShortcutState>, object]>([
    ['the only till', {}, { kind: 'till', session }],
    [
      'a handheld of the only till',
      { handheld: true, cardChoiceOpen: true },
      { session: { ...session, handheld: true } },
    ],
    ['nothing with two locations', { locationIds: ['porto', 'boccadasse'] }, { kind: 'ask' }],
    ['nothing with two businesses', { businessCount: 2, tillUsable: false }, { kind: 'ask' }],
    ['nothing with a card terminal to choose', { cardChoiceOpen: true }, { kind: 'ask' }],
    ['work without a till', { tillUsable: false, terminalIds: ['c1', 'c2'] }, { kind: 'noTill', locationId: 'porto' }],
    ['work where there is no till', { terminalIds: [] }, { kind: 'noTill', locationId: 'porto' }],
    ['nothing while the tills may be on their way', { terminalIds: [], catalogue: 'failed' }, { kind: 'ask' }],
  ])('%s', (_name, twist, outcome) => {
    expect(sessionShortcut({ ...only, ...twist })).toMatchObject(outcome);
  });

  it.each([
    ['applied', 'till', 'sera', session],
    ['failed', 'till', 'sera', null],
    ['applied', 'handheld', 'sera', null],
    ['applied', 'till', 'gone', null],
  ] as const)(
    'the hub, with a catalogue %s, saved as a %s with the menu %s',
    (catalogue, savedMode, savedMenuId, opened) => {
      const memory = { savedMode, savedMenuId, savedLocationId: 'porto', savedTerminalId: 'c1' };
      const offered = { locationId: 'porto', fiscalHubTerminalId: 'c1', terminalIds: ['c1', 'c2'], menuIds: ['sera'] };
      expect(hubResumeSession({ catalogue, memory, ...offered })).toEqual(opened);
    },
  );
});

const ready = {
  online: true,
  locationCount: 1,
  locationGone: false,
  locationId: 'porto',
  terminalId: 'c1',
  terminalCount: 1,
  menuId: 'sera',
  menuCount: 1,
};

it.each([
  [{}, null],
  [{ locationCount: 0, terminalCount: 0 }, 'Nessuna sede in memoria: serve un accesso con la rete accesa'],
  [{ locationId: null, locationGone: true }, 'Scegli la sede'],
  [{ locationGone: true, terminalCount: 0 }, LOCATION_GONE_REASON],
  [{ terminalCount: 0, terminalId: null }, /^Questa sede non ha casse configurate/],
  [{ terminalCount: 0, online: false }, 'Nessuna cassa in memoria per questa sede: serve la rete per scaricarle'],
  [{ terminalId: null, menuCount: 0 }, 'Scegli la cassa'],
  [{ menuCount: 0, menuId: null }, /^Questa sede non ha menu pubblicati/],
  [{ menuId: null }, 'Scegli il menu'],
])('with %j it waits for "%s"', (twist, reason) => {
  const told = confirmBlockedReason({ ...ready, ...twist });
  if (reason === null) expect(told).toBeNull();
  else expect(told).toMatch(reason);
});

it('without the network reopens what it had, or anything it knows when it had nothing', () => {
  const reason = (savedId: string | null, optionId: string, twist = {}) =>
    changeBlockedReason({ online: false, savedIsGone: false, savedId, optionId, ...twist });
  expect(reason('porto', 'boccadasse')).toBe('per cambiare cassa serve la rete');
  expect([reason('porto', 'porto'), reason(null, 'porto')]).toEqual([null, null]);
  expect(reason('porto', 'boccadasse', { savedIsGone: true })).toBeNull();
});

describe('the hub', () => {
  it.each([
    [{ sameAsSaved: true }, null],
    [{}, 'transferHub'],
    [{ handheld: true }, 'changeTill'],
    [{ terminalId: 'c2' }, 'changeTill'],
  ])('asks for %j to be signed as %s', (twist, gesture) => {
    const choice = { sameAsSaved: false, handheld: false, terminalId: 'c1', fiscalHubTerminalId: 'c1' };
    expect(sessionChangeGesture({ ...choice, ...twist })).toBe(gesture);
  });

  it.each([
    ['b', 'c', 'b'],
    ['a', 'c', 'c'],
    ['a', null, null],
  ])('moved away when its roles went from a to %s and %s', (fiscalHubTerminalId, orderTicketHubTerminalId, to) => {
    const before = { fiscalHubTerminalId: 'a', orderTicketHubTerminalId: 'a' };
    const after = { fiscalHubTerminalId, orderTicketHubTerminalId };
    expect(hubMovedAway({ before, after, terminalId: 'a' })).toBe(to);
    expect(hubMovedAway({ before, after, terminalId: 'd' })).toBeNull();
  });
});

describe('the card terminal of a till', () => {
  const pos = { id: 'pos', name: 'POS banco' } as CatalogCardTerminal;
  const device = { id: 'd', name: 'Tap', enabled: false };
  it.each<[string, Partial<CatalogTerminal>, string | null, object]>([
    [
      'in the cloud',
      { amountExchangeMode: 'cloud', cardCloudDevice: device, posId: 'pos' },
      null,
      { label: 'Tap · cloud · disattivato' },
    ],
    ['assigned', { posId: 'pos' }, 'other', { kind: 'admin', label: 'POS banco · rete locale', terminal: pos }],
    [
      'assigned and gone',
      { posId: 'gone' },
      'pos',
      { label: 'Non trovato fra i terminali della sede', terminal: null },
    ],
    ['chosen here', { posId: null }, 'pos', { choice: { terminal: pos, source: 'saved', savedIsGone: false } }],
    [
      'chosen here and gone',
      { posId: null },
      'gone',
      { choice: { terminal: null, source: 'none', savedIsGone: true } },
    ],
    ['not chosen yet', { posId: null }, null, { choice: { source: 'none', savedIsGone: false } }],
  ])('%s', (_name, till, savedPosId, row) => {
    expect(cardTerminalRow({ till: till as CatalogTerminal, cardTerminals: [pos], savedPosId })).toMatchObject(row);
  });
});
