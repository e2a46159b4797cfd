import { parseAmountToCents, parsePositiveInt, type AmountRule } from '../../money/typed-number';
import { equalSplitAmountCents, type EqualSplitState } from '../equal-split';
import type { ItemPick } from './item-picks';
import type { CheckoutEmissionType, PaymentMethod, PaymentMode } from '../payment-vocabulary';

/** The checkout's form: what the operator typed is still text. */
export interface PaymentFormValues {
  mode: PaymentMode;
  method: PaymentMethod;
  emissionType: CheckoutEmissionType;
  amountInput: string;
  splitParts: string;
  partsCovered: string;
  items: readonly ItemPick[];
  customerId: string | null;
  /** A "lite" customer has neither a VAT number nor a codice fiscale. */
  customerKind: 'fiscal' | 'lite' | null;
}

/** The proof of an approved card charge. */
export interface CardStamp {
  cardTxId: string;
  authCode: string | null;
  maskedPan: string | null;
  terminalId: string | null;
  stan: string | null;
  processorTxId: string | null;
}

export type EqualSplitBase = Pick<EqualSplitState, 'baseCents' | 'paidParts'>;

export interface PaymentRecordContext {
  /** The cloud records a payment once for each key, however often it arrives. */
  idempotencyKey: string;
  terminalId?: string | null;
  paymentId?: string;
  chargedAmountCents?: number;
  card?: Omit<CardStamp, 'cardTxId'> | null;
  remainingCents?: number;
  /** The running split that this payment continues. */
  equalSplit?: EqualSplitBase | null;
}

/** The `input` of the cloud's RecordPayment, as the outbox keeps and sends it. */
export interface RecordPaymentInput {
  orderId: string;
  locationId: string;
  method: PaymentMethod;
  mode: PaymentMode;
  emissionType: CheckoutEmissionType;
  idempotencyKey: string;
  customerId?: string;
  terminalId?: string;
  id?: string;
  chargedAmountCents?: number;
  cardAuthCode?: string;
  cardMaskedPan?: string;
  cardTerminalId?: string;
  cardStan?: string;
  cardProcessorTxId?: string;
  amountCents?: number;
  splitParts?: number;
  partsCovered?: number;
  items?: ItemPick[];
  deliveryNote?: true;
  lotteryCode?: string;
}

export type EqualSplitChargeRule = AmountRule | 'missing_split_params' | 'parts_covered_out_of_range';
export type RecordPaymentRule = EqualSplitChargeRule | 'invoice_customer_required' | 'missing_items';

export type EqualSplitCharge =
  | { ok: true; amountCents: number; splitParts: number; partsCovered: number }
  | { ok: false; rule: EqualSplitChargeRule };

export type RecordPaymentResult = { ok: true; input: RecordPaymentInput } | { ok: false; rule: RecordPaymentRule };

type ModeFields = Pick<RecordPaymentInput, 'amountCents' | 'splitParts' | 'partsCovered' | 'items'>;
type ModeResult = { ok: true; fields: ModeFields } | { ok: false; rule: RecordPaymentRule };

export function buildRecordPaymentInput(
  orderId: string,
  locationId: string,
  values: PaymentFormValues,
  context: PaymentRecordContext,
): RecordPaymentResult {
  const { method, mode, emissionType } = values;
  const isInvoice = emissionType === 'invoice';
  const customerId = isInvoice || values.customerKind === 'fiscal' ? values.customerId : null;
  if (isInvoice && !customerId) return { ok: false, rule: 'invoice_customer_required' };

  const paid = MODE_FIELDS[mode](values, context);
  if (!paid.ok) return paid;

  const { card } = context;
  const input: RecordPaymentInput = {
    orderId,
    locationId,
    method,
    mode,
    emissionType,
    idempotencyKey: context.idempotencyKey,
    ...(customerId && { customerId }),
    ...(context.terminalId && { terminalId: context.terminalId }),
    ...(context.paymentId !== undefined && { id: context.paymentId }),
    ...(context.chargedAmountCents !== undefined && { chargedAmountCents: context.chargedAmountCents }),
    ...(card?.authCode && { cardAuthCode: card.authCode }),
    ...(card?.maskedPan && { cardMaskedPan: card.maskedPan }),
    ...(card?.terminalId && { cardTerminalId: card.terminalId }),
    ...(card?.stan && { cardStan: card.stan }),
    ...(card?.processorTxId && { cardProcessorTxId: card.processorTxId }),
    ...paid.fields,
  };
  return { ok: true, input };
}

const MODE_FIELDS: Record<PaymentMode, (values: PaymentFormValues, context: PaymentRecordContext) => ModeResult> = {
  // The cloud works out what is still due.
  full: () => ({ ok: true, fields: {} }),
  custom: ({ amountInput }, { remainingCents }) => {
    const amount = parseAmountToCents(amountInput, remainingCents);
    return amount.ok ? { ok: true, fields: { amountCents: amount.cents } } : amount;
  },
  equal_split: (values, context) => {
    const charge = equalSplitCharge(values, context);
    if (!charge.ok) return charge;
    const { ok, ...fields } = charge;
    return { ok, fields };
  },
  items: ({ items }) => {
    const picked = items
      .filter(({ quantity }) => quantity > 0)
      .map(({ orderItemId, quantity }) => ({ orderItemId, quantity }));
    return picked.length > 0 ? { ok: true, fields: { items: picked } } : { ok: false, rule: 'missing_items' };
  },
};

/** What the next parts of the split cost. Without a running split, what is still due is split afresh. */
export function equalSplitCharge(
  values: Pick<PaymentFormValues, 'splitParts' | 'partsCovered'>,
  { remainingCents, equalSplit }: Pick<PaymentRecordContext, 'remainingCents' | 'equalSplit'>,
): EqualSplitCharge {
  const splitParts = parsePositiveInt(values.splitParts);
  const partsCovered = parsePositiveInt(values.partsCovered);
  if (!splitParts.ok || !partsCovered.ok) return { ok: false, rule: 'missing_split_params' };

  const base = equalSplit ?? (remainingCents === undefined ? null : { baseCents: remainingCents, paidParts: 0 });
  if (!base) return { ok: false, rule: 'invalid_amount' };
  if (base.paidParts + partsCovered.value > splitParts.value) return { ok: false, rule: 'parts_covered_out_of_range' };

  const amountCents = equalSplitAmountCents(
    { baseCents: base.baseCents, parts: splitParts.value, paidParts: base.paidParts },
    partsCovered.value,
  );
  if (amountCents <= 0) return { ok: false, rule: 'invalid_amount' };
  if (amountCents > (remainingCents ?? Infinity)) return { ok: false, rule: 'amount_exceeds_residual' };
  return { ok: true, amountCents, splitParts: splitParts.value, partsCovered: partsCovered.value };
}
