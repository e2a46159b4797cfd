import { expect, it } from 'vitest';
import { fulfillmentEta, fulfillmentMinutesText, fulfillmentPlaceText } from './fulfilment-texts';

const NOW = new Date('2026-03-07T20:00+01:00');
const at = (minutes: number) => new Date(NOW.getTime() + minutes * 60_000).toISOString();
const UNKNOWN = {
  customerName: null,
  scheduledAt: null,
  expectedAt: null,
  deliveryStreet: null,
  deliveryHouseNumber: null,
  deliveryZoneName: null,
};

it.each([
  { minutes: 30, label: 'pronto verso 20:30', left: 'mancano 30 min', late: false },
  { minutes: 1.5, label: 'pronto verso 20:01', left: 'mancano 2 min', late: false },
  { minutes: -0.5, label: 'pronto verso 19:59', left: 'adesso', late: false },
  { minutes: -1.5, label: 'pronto verso 19:58', left: 'in ritardo di 1 min', late: true },
])('tells how long $minutes minutes are', ({ minutes, label, left, late }) => {
  const eta = fulfillmentEta({ expectedAt: at(minutes), scheduledAt: at(60) }, NOW);
  expect(eta).toMatchObject({ label, late });
  expect(fulfillmentMinutesText(eta.minutesRemaining!)).toBe(left);
});

it.each([
  { channel: 'takeaway', known: {}, text: 'Tocca per compilare' },
  { channel: 'takeaway', known: { customerName: 'Rossi' }, text: 'Asporto · Rossi · orario al sync' },
  { channel: 'takeaway', known: { scheduledAt: at(-5) }, text: 'Asporto · pronto verso 19:55', late: true },
  { channel: 'takeaway', known: { scheduledAt: at(24 * 60) }, text: 'Asporto · pronto dom 8 verso 20:00' },
  { channel: 'delivery', known: { expectedAt: at(-5) }, text: 'Tocca per compilare' },
  { channel: 'delivery', known: { customerName: 'Rossi', scheduledAt: at(24 * 60) }, text: 'Consegna dom 8 · Rossi' },
  {
    channel: 'delivery',
    known: { customerName: 'Rossi', expectedAt: at(-5), deliveryZoneName: 'Centro' },
    text: 'Consegna · Rossi · Centro',
  },
  {
    channel: 'delivery',
    known: { customerName: 'Rossi', deliveryStreet: 'Via Roma', deliveryHouseNumber: '3' },
    text: 'Consegna · Via Roma 3',
  },
])('sums up a $channel order as "$text"', ({ channel, known, text, late = false }) => {
  expect(fulfillmentPlaceText(channel, { ...UNKNOWN, ...known }, NOW)).toEqual({ text, late });
});
