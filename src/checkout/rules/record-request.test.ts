/*
 * Checks how a payment form and the facts around it become a record request: which amount counts,
 * when a lottery code or a delivery note goes along, and when dishes cost more than is due. The
 * cases share one card form and override only the fields they are about.
 */
import { expect, it } from 'vitest';
import { CASH_FORM } from '../../domain/payments/checkout/payment-form-fixture';
import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import { paymentFormRule, recordRequest, type RecordRequestFacts } from './record-request';

const FORM: PaymentFormValues = { ...CASH_FORM, method: 'card' };

/**
 * Asks for 1000 cents with 1000 due unless the facts say otherwise. A refused form throws its
 * rule, so the failing test names it.
 */
function request(values: Partial<PaymentFormValues>, facts: Partial<RecordRequestFacts> = {}) {
  const options = { idempotencyKey: 'key', terminalId: 'till', remainingCents: 1000 };
  const result = recordRequest({
    orderId: 'order',
    locationId: 'porto',
    values: { ...FORM, ...values },
    options,
    askedCents: 1000,
    card: null,
    ...facts,
  });
  if (!result.ok) throw new Error(result.rule);
  return result.request;
}

// The terminal charged 900 of the 1000 asked for, and 900 must reach both the request and its
// input.
it('records what the card was charged, whatever was asked for', () => {
  const stamp = { cardTxId: 'tx', authCode: 'A1', maskedPan: null, terminalId: null, stan: null, processorTxId: null };
  expect(request({}, { card: { amountCents: 900, stamp } })).toMatchObject({
    amountCents: 900,
    card: stamp,
    input: { id: 'key', idempotencyKey: 'key', chargedAmountCents: 900, cardAuthCode: 'A1' },
  });
});

const customer = { customerId: 'rossi', customerKind: 'fiscal' } as const;

// The code is sent in capitals and without spaces. Seven characters are too few, and cash or an
// invoice drops even a valid code.
it.each<[Partial<PaymentFormValues>, string, string | undefined]>([
  [{}, 'abcd 1234', 'ABCD1234'],
  [{}, 'ABCD123', undefined],
  [{ method: 'cash' }, 'ABCD1234', undefined],
  [{ ...customer, emissionType: 'invoice' }, 'ABCD1234', undefined],
])('%o with the lottery code "%s" sends %s', (values, lotteryCode, sent) => {
  expect(request(values, { lotteryCode }).input.lotteryCode).toBe(sent);
});

// The note needs this method and the full amount: a custom sum of 5 drops the flag, as cash does.
it.each<[Partial<PaymentFormValues>, true | undefined]>([
  [{ method: 'fatturaASeguire' }, true],
  [{ method: 'fatturaASeguire', mode: 'custom', amountInput: '5' }, undefined],
  [{ method: 'cash' }, undefined],
])('%o can go with a delivery note: %s', (values, sent) => {
  expect(request({ ...customer, ...values }, { deliveryNote: true }).input.deliveryNote).toBe(sent);
});

it.each([
  [1000, 1000, null],
  // After a discount the dishes cost more than is due.
  [1000, 900, 'amount_exceeds_residual'],
])('dishes for %i cents, of %i that are due: %s', (chargeCents, remainingCents, rule) => {
  const dishes: PaymentFormValues = { ...FORM, mode: 'items', items: [{ orderItemId: 'pizza', quantity: 1 }] };
  expect(paymentFormRule(dishes, chargeCents, { remainingCents })).toBe(rule);
});
