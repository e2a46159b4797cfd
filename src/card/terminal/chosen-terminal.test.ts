/*
 * Checks which terminal a till ends up with and under what number it presents itself. Each case
 * builds a till from fixtures with a few overrides, then compares the state or fault reported, or
 * the register id in the config.
 */
import { expect, it } from 'vitest';
import { writeSelectedCardTerminalPosId } from '../../store/settings/session-choice';
import { tillWithCardTerminal } from '../card-fixtures';
import { selectedCardTerminal, usableCardTerminal } from './chosen-terminal';

/**
 * A disabled cloud device still counts: its presence is enough to set the local choice aside.
 */
const CLOUD = {
  posId: null,
  amountExchangeMode: 'cloud',
  cardCloudDevice: { id: 'c', name: 'C', enabled: false },
} as const;

it.each([
  ['given by the administration', {}, {}, 'ready'],
  ['chosen on the device', {}, { posId: null }, 'ready'],
  ['chosen, but the till charges through the cloud', {}, CLOUD, undefined],
  ['gone from the catalogue, whatever was chosen', {}, { posId: 'gone' }, undefined],
  ['switched off', { enabled: false, ip: '' }, {}, 'disabled'],
  ['without a port', { port: 0 }, {}, 'no_address'],
  ['with too long an id', { tid: '123456789' }, {}, 'no_tid'],
])('a terminal %s', (_name, terminal, till, expected) => {
  const db = tillWithCardTerminal(terminal, till);
  // Each row stores this choice, so the row with a posId gone from the catalogue shows that no
  // fallback to it takes place.
  writeSelectedCardTerminalPosId(db, 'pos');
  const selected = selectedCardTerminal(db);
  expect(selected?.kind === 'unusable' ? selected.reason : selected?.kind).toBe(expected);
});

it.each([
  ['CASSA-0012', '12'],
  ['C1234567890', '34567890'],
  ['000', '1'],
  [null, '1'],
])('till %s calls itself %s', (code, cashRegisterId) => {
  expect(usableCardTerminal(tillWithCardTerminal({}, { code }))?.config).toMatchObject({ cashRegisterId });
});
