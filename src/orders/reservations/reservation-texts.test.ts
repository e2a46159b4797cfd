import { expect, it } from 'vitest';
import type { ReservationRow } from './reservation-row';
import { reservationsLabel } from './reservation-texts';

const ONE = [{}] as ReservationRow[];

it.each([
  ['ready', true, [], 'Prenotazioni 0'],
  ['ready', false, [], 'Prenotazioni non lette'],
  ['loading', true, [], 'Prenotazioni'],
  ['loading', false, [], 'Prenotazioni non lette'],
  ['failed', true, [], 'Prenotazioni non lette'],
  ['failed', false, ONE, 'Prenotazioni 1'],
] as const)('tells no number that nobody has read (%s, online: %s)', (status, online, rows, label) => {
  expect(reservationsLabel({ status, online, rows })).toBe(label);
});
