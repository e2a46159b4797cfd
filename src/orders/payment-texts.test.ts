import { expect, it } from 'vitest';
import { itemPaymentMark } from '../domain/payments/past-payments';
import type { PaymentHistoryEntry } from '../store/payments/payment-history';
import { depositDetail, paymentMarkLabel, paymentWindowEntries } from './payment-texts';

const payment = (facts: Partial<PaymentHistoryEntry>): PaymentHistoryEntry => ({
  id: 'payment',
  source: 'server',
  mode: 'full',
  status: 'completed',
  method: 'cash',
  amountCents: 1000,
  splitParts: null,
  partsCovered: null,
  items: [],
  at: '2026-03-01T19:30:00.000Z',
  emissionType: 'receipt',
  queued: false,
  ...facts,
});

it.each([
  [0, 3, null],
  [1, 3, '1 di 3 pagata'],
  [3, 3, 'Pagate tutte e 3'],
  [1, 1, 'Pagata'],
])('%i paid of %i reads %s', (paid, quantity, label) => {
  expect(paymentMarkLabel(itemPaymentMark(paid, quantity))).toBe(label);
});

it('says what each payment was for, the rest of the bill too', () => {
  const items = [
    { orderItemId: 'pizza', quantity: 2 },
    { orderItemId: 'gone', quantity: 1 },
  ];
  const history = [
    payment({}),
    payment({ mode: 'equal_split', splitParts: 4, partsCovered: 1 }),
    payment({ mode: 'equal_split' }),
    payment({ mode: 'items', items }),
    payment({ mode: 'items' }),
    payment({ mode: 'custom', method: 'giftCard', emissionType: null }),
    payment({ emissionType: 'invoice' }),
  ];
  const entries = paymentWindowEntries(history, new Map([['pizza', 'Margherita']]));
  expect(entries.map(({ what, documentLabel }) => [what, documentLabel])).toEqual([
    ['Tutto', 'Scontrino'],
    ['Parti uguali · 1 parte su 4', 'Scontrino'],
    ['Parti uguali · 0 parti su 0', 'Scontrino'],
    ['Singoli piatti · 2× Margherita, 1× —', 'Scontrino'],
    ['Singoli piatti', 'Scontrino'],
    ['Cifra', null],
    ['Tutto il resto', 'Fattura'],
  ]);
});

it.each([
  [{ mode: 'equal_split', method: 'cash' }, 'Parti uguali · 2 parti su 3'],
  [{ mode: 'custom', method: 'giftCard' }, 'Gift card'],
  [{ mode: 'custom', method: 'card' }, 'Cifra'],
] as const)('a deposit of %o reads %s', (deposit, detail) => {
  expect(depositDetail({ ...deposit, partsCovered: 2, splitParts: 3 })).toBe(detail);
});
