import { expect, it } from 'vitest';
import type { CheckoutSelection } from '../../domain/payments/checkout/checkout-plan';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import { amountToCharge, dishPicksOnEnter, effectiveAmountValues } from './amount-modes';
import { invoiceForPartReason, invoiceToFollowReason, receiptCustomerNotice } from './checkout-customer';
import { checkoutOpening, type AmountValues } from './checkout-opening';
import { primaryButton, type PrimaryButtonFacts } from './primary-button';
import { tillCheckoutPlan } from './till-plan';

const plan = (facts: Partial<CheckoutSelection>) =>
  tillCheckoutPlan({ document: 'receipt', method: 'cash', customerId: null, ...facts });

it.each<[Partial<CheckoutSelection>, PaymentMethod[], PaymentMethod]>([
  [{ method: 'giftCard' }, ['cash', 'card', 'debit'], 'cash'],
  [{ method: 'card', customerId: 'rossi' }, ['cash', 'card', 'debit', 'fatturaASeguire'], 'card'],
  [{ document: 'invoice', customerId: 'rossi' }, ['cash', 'card', 'debit', 'checks', 'bankTransfer'], 'cash'],
  [{ document: 'invoice', method: 'checks' }, ['cash', 'card', 'debit'], 'cash'],
  [{ document: 'pre_bill' }, [], 'cash'],
])('%o can be paid by %j', (selection, methods, method) => {
  expect(plan(selection)).toMatchObject({ methods, selection: { method } });
});

const SPLIT = { baseCents: 1000, parts: 3, paidParts: 1 };
const opening = { equalSplit: SPLIT, customerId: null };

it('opens on the next part of a running split, unless a button takes the whole bill', () => {
  const next = { mode: 'equal_split', splitParts: '3', partsCovered: '1' };
  expect(checkoutOpening(opening)).toMatchObject({ step: 'amount', amount: next, selection: { method: 'cash' } });
  const whole = { mode: 'full', splitParts: '', partsCovered: '' };
  const quick = { step: 'document', amount: whole, selection: { method: 'card' } };
  expect(checkoutOpening({ ...opening, quickMethod: 'card' })).toMatchObject(quick);
});

const ITEMS = [
  { id: 'pizza', unitPriceCents: 850 },
  { id: 'basil', unitPriceCents: 100 },
];

it.each<[Partial<AmountValues>, number]>([
  [{ mode: 'full' }, 666],
  [{ mode: 'custom', amountInput: '6,66' }, 666],
  [{ mode: 'custom', amountInput: '6,67' }, 0],
  [{ mode: 'custom', amountInput: 'abc' }, 0],
  [{ mode: 'equal_split', splitParts: '3', partsCovered: '1' }, 333],
  [{ mode: 'equal_split', splitParts: '3', partsCovered: '3' }, 0],
  [
    {
      mode: 'items',
      items: [
        { orderItemId: 'pizza', quantity: 2 },
        { orderItemId: 'basil', quantity: 0 },
        { orderItemId: 'gone', quantity: 1 },
      ],
    },
    1700,
  ],
])('%j charges %d cents', (facts, cents) => {
  const values = { ...checkoutOpening(opening).amount, ...facts };
  expect(amountToCharge(values, ITEMS, 666, SPLIT)).toBe(cents);
});

it('keeps the parts of a split until it is unlocked', () => {
  const values = { ...checkoutOpening(opening).amount, splitParts: '5' };
  expect(effectiveAmountValues(values, SPLIT, true).splitParts).toBe('3');
  expect(effectiveAmountValues(values, SPLIT, false).splitParts).toBe('5');
});

it('proposes a cover to whoever pays for their own dishes', () => {
  const payable = [{ dish: { id: 'pizza', type: 'standard' } }, { dish: { id: 'cover', type: 'cover' } }] as const;
  const picked = [{ orderItemId: 'pizza', quantity: 1 }];
  expect(dishPicksOnEnter([], payable)).toEqual([{ orderItemId: 'cover', quantity: 1 }]);
  expect(dishPicksOnEnter(picked, payable)).toBe(picked);
  expect(dishPicksOnEnter([], payable.slice(0, 1))).toEqual([]);
});

it('asks for a customer whom an invoice can follow', () => {
  const german = { isLite: false, vatNumber: 'DE123456789', fiscalCode: null };
  expect(invoiceToFollowReason('cash', null)).toBeNull();
  expect(invoiceToFollowReason('fatturaASeguire', null)).toMatch('sceglilo qui sopra');
  expect(invoiceToFollowReason('fatturaASeguire', { ...german, isLite: true })).toMatch('completa i dati fiscali');
  expect(invoiceToFollowReason('fatturaASeguire', german)).toMatch('una partita IVA estera');
  expect(invoiceToFollowReason('fatturaASeguire', { ...german, vatNumber: null })).toMatch('mancano tutti e due');
  expect(invoiceToFollowReason('fatturaASeguire', { ...german, fiscalCode: 'PRDGLI84E52D969I' })).toBeNull();
  expect(invoiceForPartReason('fatturaASeguire', 300, 800)).toMatch('tutto quello che resta');
  expect(invoiceForPartReason('fatturaASeguire', 800, 800)).toBeNull();
  expect(receiptCustomerNotice('receipt', german)).toMatch('P. IVA estera');
  expect(receiptCustomerNotice('invoice', german)).toBeNull();
});

it('gives the first reason why nothing can be taken', () => {
  const ready: PrimaryButtonFacts = {
    submission: 'record',
    amountCents: 1250,
    alreadyPaid: false,
    services: {},
    outlookBlocked: null,
    invoiceBlockReason: null,
    invoiceToFollowReason: null,
    methodReason: null,
    lotteryReason: null,
    formRule: null,
  };
  expect(primaryButton(ready)).toEqual({ label: 'Totale €12,50', reason: null });
  expect(primaryButton({ ...ready, alreadyPaid: true, formRule: 'missing_items' })).toEqual({
    label: 'Da incassare €12,50',
    reason: 'Non si può ancora incassare: spunta almeno una riga da pagare.',
  });
  const blocked = { ...ready, outlookBlocked: 'canale', methodReason: 'metodo', formRule: 'missing_items' } as const;
  expect(primaryButton(blocked).reason).toBe('canale');
  expect(primaryButton({ ...blocked, services: null }).reason).toMatch('non ha ancora il registro degli incassi');
});
