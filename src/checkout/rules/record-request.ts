import {
  isValidLotteryCode,
  lotteryRowVisible,
  normalizeLotteryCode,
} from '../../domain/payments/checkout/lottery-code';
import {
  buildRecordPaymentInput,
  type CardStamp,
  type EqualSplitBase,
  type PaymentFormValues,
  type RecordPaymentInput,
  type RecordPaymentRule,
} from '../../domain/payments/checkout/record-payment-input';
import type { CheckoutEmissionType } from '../../domain/payments/payment-vocabulary';

/** A payment that the operator has confirmed. */
export interface PaymentRecordRequest {
  /** As the cloud gets it. */
  input: RecordPaymentInput;
  /** What was taken: for a card what its terminal charged. */
  amountCents: number;
  document: CheckoutEmissionType;
  card: CardStamp | null;
  /** False prints no courtesy copy. */
  copy?: boolean;
}

export type RecordRequestResult = { ok: true; request: PaymentRecordRequest } | { ok: false; rule: RecordPaymentRule };

export interface RecordRequestFacts {
  orderId: string;
  locationId: string;
  values: PaymentFormValues;
  options: {
    idempotencyKey: string;
    terminalId: string | null;
    remainingCents: number;
    equalSplit?: EqualSplitBase | null;
  };
  /** What the checkout asks for. */
  askedCents: number;
  card: { amountCents: number; stamp: CardStamp } | null;
  deliveryNote?: boolean;
  lotteryCode?: string;
}

export function recordRequest(facts: RecordRequestFacts): RecordRequestResult {
  const { orderId, locationId, values, options, askedCents, card, deliveryNote = false, lotteryCode = '' } = facts;
  const amountCents = card?.amountCents ?? askedCents;
  const built = buildRecordPaymentInput(orderId, locationId, values, {
    ...options,
    paymentId: options.idempotencyKey,
    chargedAmountCents: amountCents,
    card: card?.stamp,
  });
  if (!built.ok) return built;

  const { method, emissionType: document } = built.input;
  const playsLottery = isValidLotteryCode(lotteryCode) && lotteryRowVisible({ document, method });
  const input: RecordPaymentInput = {
    ...built.input,
    ...(deliveryNote && method === 'fatturaASeguire' && values.mode === 'full' && { deliveryNote }),
    ...(playsLottery && { lotteryCode: normalizeLotteryCode(lotteryCode) }),
  };
  return { ok: true, request: { input, amountCents, document, card: card?.stamp ?? null } };
}

/** Why the form can't be recorded as it stands, or null. `chargeCents` is what it charges. */
export function paymentFormRule(
  values: PaymentFormValues,
  chargeCents: number,
  due: { remainingCents: number; equalSplit?: EqualSplitBase | null },
): RecordPaymentRule | null {
  const built = buildRecordPaymentInput('', '', values, { idempotencyKey: '', ...due });
  if (!built.ok) return built.rule;
  // Dishes keep their price when the bill has a discount, so together they can cost more than is due.
  return chargeCents > due.remainingCents ? 'amount_exceeds_residual' : null;
}

/** Ends a sentence. */
export const INPUT_RULE_TEXT: Readonly<Record<RecordPaymentRule, string>> = {
  invalid_amount: 'scrivi una cifra maggiore di zero, per esempio 12,50',
  amount_exceeds_residual: 'la cifra supera quello che resta da incassare',
  invoice_customer_required: 'una fattura vuole un cliente',
  missing_split_params: 'scegli in quante parti si divide e quante se ne pagano adesso',
  parts_covered_out_of_range: 'le parti pagate adesso non possono essere più di quelle che restano da pagare',
  missing_items: 'spunta almeno una riga da pagare',
};

export const CARD_NOT_RECORDED_TEXT =
  'Il pagamento con carta è andato a buon fine ma l’incasso non è stato registrato: registralo dall’avviso «Carta non registrata» in alto, prima di chiudere il conto.';
