import { expect, test } from 'vitest';
import { CASH_FORM } from './payment-form-fixture';
import { buildRecordPaymentInput, type PaymentFormValues, type PaymentRecordContext } from './record-payment-input';

const build = (values: Partial<PaymentFormValues>, context: Partial<PaymentRecordContext> = {}) =>
  buildRecordPaymentInput('order', 'location', { ...CASH_FORM, ...values }, { idempotencyKey: 'key', ...context });

test('a plain payment travels without amount, and without any field it has no value for', () => {
  const { ok, ...rest } = build(
    { customerId: 'c', customerKind: 'lite' },
    { terminalId: null, card: { authCode: '', maskedPan: null, terminalId: null, stan: null, processorTxId: null } },
  );
  expect(ok).toBe(true);
  expect(JSON.stringify(rest)).toBe(
    '{"input":{"orderId":"order","locationId":"location","method":"cash","mode":"full","emissionType":"receipt","idempotencyKey":"key"}}',
  );
});

test('a card payment carries the proof of its charge', () => {
  const card = { authCode: 'A1', maskedPan: '****1234', terminalId: 'tid', stan: '000042', processorTxId: 'px' };
  const context = { terminalId: 'till', paymentId: 'key', chargedAmountCents: 1250, card };
  expect(build({ method: 'card', customerId: 'c', customerKind: 'fiscal' }, context)).toEqual({
    ok: true,
    input: {
      orderId: 'order',
      locationId: 'location',
      method: 'card',
      mode: 'full',
      emissionType: 'receipt',
      idempotencyKey: 'key',
      customerId: 'c',
      terminalId: 'till',
      id: 'key',
      chargedAmountCents: 1250,
      cardAuthCode: 'A1',
      cardMaskedPan: '****1234',
      cardTerminalId: 'tid',
      cardStan: '000042',
      cardProcessorTxId: 'px',
    },
  });
});

const split = (splitParts: string, partsCovered: string) => ({
  mode: 'equal_split' as const,
  splitParts,
  partsCovered,
});
const running = (baseCents: number, paidParts: number) => ({ equalSplit: { baseCents, paidParts } });

test.each([
  [{ mode: 'custom', amountInput: '12,50' }, { remainingCents: 1250 }, { amountCents: 1250 }],
  [split(' 3 ', '2'), { remainingCents: 1000 }, { amountCents: 667, splitParts: 3, partsCovered: 2 }],
  [split('3', '1'), { remainingCents: 333, ...running(1000, 2) }, { amountCents: 333, splitParts: 3, partsCovered: 1 }],
  [
    {
      mode: 'items',
      items: [
        { orderItemId: 'a', quantity: 0 },
        { orderItemId: 'b', quantity: 2 },
      ],
    },
    {},
    { items: [{ orderItemId: 'b', quantity: 2 }] },
  ],
] as [Partial<PaymentFormValues>, Partial<PaymentRecordContext>, object][])(
  '%o with %o pays %o',
  (values, context, paid) => {
    expect(build(values, context)).toMatchObject({ ok: true, input: paid });
  },
);

test.each([
  [{ mode: 'items', emissionType: 'invoice' }, {}, 'invoice_customer_required'],
  [{ mode: 'items' }, {}, 'missing_items'],
  [{ mode: 'custom', amountInput: '0' }, {}, 'invalid_amount'],
  [{ mode: 'custom', amountInput: '10,01' }, { remainingCents: 1000 }, 'amount_exceeds_residual'],
  [split('2.5', '1'), { remainingCents: 1000 }, 'missing_split_params'],
  [split('3', '1'), {}, 'invalid_amount'],
  [split('3', '2'), running(1000, 2), 'parts_covered_out_of_range'],
  [split('3', '1'), running(2, 2), 'invalid_amount'],
  [split('3', '1'), { remainingCents: 300, ...running(1000, 0) }, 'amount_exceeds_residual'],
] as [Partial<PaymentFormValues>, Partial<PaymentRecordContext>, string][])(
  '%o with %o is refused: %s',
  (values, context, rule) => {
    expect(build(values, context)).toEqual({ ok: false, rule });
  },
);
