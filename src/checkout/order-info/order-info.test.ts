import { expect, it } from 'vitest';
import { lastSyncText, orderTitle } from './order-info';

const NOW = new Date('2026-03-07T20:00:00.000Z');
const ago = (seconds: number) => new Date(NOW.getTime() - seconds * 1000).toISOString();

it.each([
  [null, 'lo vedono anche le altre casse'],
  ['ieri', 'lo vedono anche le altre casse'],
  [ago(-90), 'ultima sincronizzazione poco fa'],
  [ago(59), 'ultima sincronizzazione poco fa'],
  [ago(60), 'ultima sincronizzazione 1 min fa'],
  [ago(119 * 60), 'ultima sincronizzazione 1 h fa'],
  [ago(47 * 3600), 'ultima sincronizzazione 1 g fa'],
])('tells the age of what the cloud said at %s', (at, text) => {
  expect(lastSyncText({ serverUpdatedAt: at, isOnlyHere: false }, NOW)).toBe(text);
});

it('is titled by where the order goes, once that is known', () => {
  const pickup = { customerName: 'Elena', scheduledAt: null, expectedAt: ago(31) };
  const fulfillment = { ...pickup, deliveryStreet: null, deliveryHouseNumber: null };
  const titleOf = (channel: 'dine_in' | 'takeaway') =>
    orderTitle({ place: '12', channel, fulfillment: channel === 'dine_in' ? null : fulfillment, zoneName: null }, NOW);
  expect(titleOf('dine_in')).toEqual({ text: '12', late: false });
  expect(titleOf('takeaway')).toEqual({ text: expect.stringMatching(/^Asporto · Elena · pronto verso/), late: true });
});
