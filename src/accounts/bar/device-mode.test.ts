import { expect, it } from 'vitest';
import {
  defaultMotherTerminalId,
  initialTillTerminalId,
  iotSessionOf,
  resolveDeviceMode,
  savedMotherId,
} from './device-mode';
import { operatorDisplayName } from './operator-display-name';

const [bar, hall] = [{ id: 'bar' }, { id: 'hall' }];

it('makes a handheld of every device whose user may not take payments', () => {
  const modeOf = (canTakePayments: boolean, handheldChosen: boolean) =>
    resolveDeviceMode({ canTakePayments, handheldChosen });
  expect([modeOf(true, false), modeOf(true, true), modeOf(false, false), modeOf(false, true)]).toEqual([
    'till',
    'handheld',
    'handheld',
    'handheld',
  ]);
});

it.each([
  ['the saved one', [bar, hall], 'hall', 'bar', 'hall'],
  ['the one with the order tickets when the saved one is gone', [bar, hall], 'gone', 'hall', 'hall'],
  ['the first one when both are gone', [bar, hall], 'gone', 'gone too', 'bar'],
  ['none where there is no till', [], 'hall', 'bar', null],
])('proposes as mother till %s', (_, tills, saved, orderTicketHubTerminalId, proposed) => {
  const of = { savedMotherId: savedMotherId(saved, 'handheld'), orderTicketHubTerminalId };
  expect(defaultMotherTerminalId(tills, of)).toBe(proposed);
});

it.each([
  ['the saved one', [bar, hall], 'hall', 'till', 'hall'],
  ['none when the saved one was a mother till', [bar, hall], 'hall', 'handheld', null],
  ['the only one there is', [bar], 'gone', 'till', 'bar'],
] as const)('proposes as till %s', (_, tills, saved, mode, proposed) => {
  expect(initialTillTerminalId(tills, saved, mode)).toBe(proposed);
});

it('leaves the services of a till to tills', () => {
  const session: { terminalId: string; handheld?: boolean } = { terminalId: 'bar' };
  expect([iotSessionOf(session), iotSessionOf({ ...session, handheld: true }), iotSessionOf(null)]).toEqual([
    session,
    null,
    null,
  ]);
});

it.each([
  [{ firstName: ' Luca ', lastName: ' ', email: 'luca@levante.test' }, 'Luca'],
  [{ firstName: null, email: ' luca@levante.test ' }, 'luca@levante.test'],
  [{ email: '  ' }, null],
])('calls the operator of %o %s', (profile, name) => {
  expect(operatorDisplayName(profile)).toBe(name);
});
