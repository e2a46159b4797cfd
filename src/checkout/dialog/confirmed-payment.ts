import { linesOfPieces } from '../../domain/payments/checkout/item-picks';
import type { CardStamp, EqualSplitBase, PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import { sendUnsentLines } from '../../orders/send-unsent-lines';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { readLocalPayment } from '../../store/payments/local-payment';
import { readSelectedTerminalId } from '../../store/settings/session-choice';
import { currentPicks } from '../../sync/cloud-ids/line-renames';
import { formWithAmount } from '../card/form-with-amount';
import { resolveQuickPrint } from '../rules/quick-print';
import { CARD_NOT_RECORDED_TEXT, INPUT_RULE_TEXT, recordRequest } from '../rules/record-request';
import { readBill } from './bill';
import type { CheckoutOpened } from './checkout-opened';
import type { StoppedStage } from './checkout-state';
import type { CheckoutPlace } from './checkout-view';

/** What the operator has confirmed. It stands while a card is charged for it, whatever becomes of the bill meanwhile. */
export interface ConfirmedPayment {
  orderId: string;
  form: PaymentFormValues;
  amountCents: number;
  splitBase: EqualSplitBase;
  deliveryNote: boolean;
  lotteryCode: string;
  print: CheckoutOpened['print'];
}

export interface ChargedCard {
  amountCents: number;
  stamp: CardStamp;
}

export const ORDER_CLOSED: StoppedStage = {
  kind: 'stopped',
  tone: 'warning',
  title: 'Ordine già chiuso',
  body: 'Questo ordine è stato chiuso altrove: non c’è altro da incassare.',
  canRetry: false,
};

const toPutRight = (body: string, canRetry: boolean): StoppedStage => ({
  kind: 'stopped',
  tone: 'danger',
  title: 'Incasso da sistemare',
  body,
  canRetry,
});

export const GIFT_CARD_IN_DOUBT = toPutRight(
  'Non si sa se la gift card ha pagato: controlla i pagamenti dell’ordine prima di riprovare.',
  false,
);

export const giftCardRefused = (body: string): StoppedStage => ({
  kind: 'stopped',
  tone: 'danger',
  title: 'La gift card non ha pagato',
  body,
  canRetry: true,
});

const notRecorded = (rule: keyof typeof INPUT_RULE_TEXT) =>
  toPutRight(`Non si è potuto registrare: ${INPUT_RULE_TEXT[rule]}.`, true);

/** From here on it's the alert about charges without a payment that asks what to do. */
const CHARGE_NOT_RECORDED = toPutRight(CARD_NOT_RECORDED_TEXT, false);

/** Why no card may be charged for it any more: the guest may have paid elsewhere since somebody confirmed it. */
export function noLongerDue(db: LocalDb, { orderId, amountCents }: ConfirmedPayment): StoppedStage | null {
  const { isOpen, remainingCents } = readBill(db, orderId);
  if (!isOpen) return ORDER_CLOSED;
  return amountCents > remainingCents ? notRecorded('amount_exceeds_residual') : null;
}

/**
 * Writes the payment, once for each key. What has prevented it comes back, for the operator to read; a disk that won't have
 * it now is none of that. `isPromised` says that they have put the money into the drawer, and left the rest to the till.
 */
export function recordConfirmed(
  { db, locationId, services }: CheckoutPlace,
  { orderId, form, splitBase, print, ...payment }: ConfirmedPayment,
  idempotencyKey: string,
  card: ChargedCard | null,
  isPromised: boolean,
): StoppedStage | null {
  if (readLocalPayment(db, idempotencyKey)) return null;
  const { deliveryNote, lotteryCode, amountCents: askedCents } = payment;
  const takenCents = card?.amountCents ?? askedCents;
  const known = readBill(db, orderId);
  if (!known.isOpen && !isPromised && !card) return ORDER_CLOSED;
  // The money is taken, and the bill was closed or paid elsewhere meanwhile: the cloud has somebody say what becomes of it.
  const isAsked = isPromised || !known.isOpen;
  const bill = isAsked ? { ...known, remainingCents: Math.max(known.remainingCents, takenCents) } : known;
  const { remainingCents } = bill;
  const { copy, sendUnsent } = resolveQuickPrint(print);
  const chosen = { ...form, items: currentPicks(form.items) };
  const values = formWithAmount(chosen, takenCents, bill);
  const built = recordRequest({
    orderId,
    locationId,
    values: { ...values, items: linesOfPieces(values.items, bill.dishes) },
    options: { idempotencyKey, terminalId: readSelectedTerminalId(db), remainingCents, equalSplit: splitBase },
    askedCents,
    card,
    deliveryNote,
    lotteryCode,
  });
  if (!built.ok) {
    log.error('cassa: incasso non componibile dopo il gesto', { rule: built.rule });
    if (card) return CHARGE_NOT_RECORDED;
    return notRecorded(built.rule);
  }
  if (sendUnsent) sendUnsentLines(db, orderId);
  try {
    services.recordPayment({ ...built.request, copy });
    return null;
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('cassa: incasso non registrato dopo il gesto', error);
    if (card) return CHARGE_NOT_RECORDED;
    const body =
      'Il denaro l’hai preso tu, ma questa cassa non è riuscita a scrivere l’incasso: registralo dalla cassa web sullo stesso ordine, prima di chiudere il conto.';
    return toPutRight(body, false);
  }
}
