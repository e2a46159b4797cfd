/*
 * Words what the till says about a payment that the cloud refused: how much it was and how it was
 * paid, why a person has to decide, and what giving it back involves. The details come from the
 * command's own variables; the local payment supplies a missing amount, and the payments known
 * from the server show whether the bill was paid by others. Two sets of rules sort the refusals
 * into those about the bill and those about the customer.
 */
import { formatCents } from '../../domain/money/cents';
import type { RecordPaymentInput } from '../../domain/payments/checkout/record-payment-input';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import { clockTime } from '../../domain/time/clock-time';
import type { LocalDb } from '../../store/local-db';
import { readLocalPayment } from '../../store/payments/local-payment';
import { readServerOrderPayments } from '../../store/payments/server-payments';
import { CUSTOMER_REFUSED_RULE } from '../../sync/outbox/queue/command-state';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { inputOf } from '../../sync/outbox/queue/queued-command';
import { ruleText } from '../../sync/refusals/rule-text';

const HOW: Record<PaymentMethod, string> = {
  cash: 'in contanti',
  card: 'con carta',
  debit: 'con bancomat',
  gateway: 'online',
  checks: 'con assegno',
  bankTransfer: 'con bonifico',
  voucher: 'con buono',
  fatturaASeguire: 'con fattura a seguire',
  giftCard: 'con gift card',
};

/**
 * Stored variables can hold a method that the type doesn't know; then just the amount is left, and
 * trim takes off the space.
 */
const moneyText = (cents: number, method: PaymentMethod) => `${formatCents(cents)} ${HOW[method] ?? ''}`.trim();

const paymentOf = (command: Pick<FlaggedCommand, 'variables'>) => inputOf<RecordPaymentInput>(command);

/** "€52,00 in contanti" */
export function paymentText(db: LocalDb, command: Pick<FlaggedCommand, 'variables'>): string {
  const { idempotencyKey = '', chargedAmountCents, amountCents, method = 'cash' } = paymentOf(command);
  // The charged amount comes first, so 5200 charged reads «€52,00 in contanti» whatever
  // amountCents says. The local payment is looked up by its key just when the input has neither
  // amount, and 0 is the last resort.
  const cents = chargedAmountCents ?? amountCents ?? readLocalPayment(db, idempotencyKey)?.amountCents ?? 0;
  return moneyText(cents, method);
}

/** Why a person has to say what becomes of the money. */
export function paymentReason(db: LocalDb, command: FlaggedCommand): string {
  const { orderId = '', idempotencyKey } = paymentOf(command);
  // Other payments explain a refusal about the bill and no other, so the rest leave here with the
  // text of their rule.
  if (!isAboutBill(command)) return ruleText(command.rule);
  // The server's list may hold this very payment. Its key is left out, or the text would say that
  // the bill was paid elsewhere with the same money.
  const others = (readServerOrderPayments(db, orderId) ?? [])
    .filter((payment) => payment.idempotencyKey !== idempotencyKey)
    .map(({ amountCents, method, createdAt }) => `${moneyText(amountCents, method)} alle ${clockTime(createdAt)}`);
  if (others.length > 0) return `quel conto era già pagato altrove: ${others.join(', ')}.`;
  // No other payment is known at this point, so a closed order can be explained in general terms
  // only.
  return command.rule === 'order_not_open'
    ? 'un collega aveva già chiuso o annullato quel conto.'
    : ruleText(command.rule);
}

/**
 * Null is in the type because a command's rule can be null; has then answers false. isAboutBill
 * looks at the rule alone, so its caller has to know that the command is a payment, while
 * asksForCustomer checks the kind too.
 */
const ABOUT_BILL: ReadonlySet<string | null> = new Set([
  'order_not_open',
  'order_not_found',
  'payment_id_taken',
  'charged_amount_exceeds_residual',
  'item_already_paid',
]);

/** The bill has no room for the money: sending the same again settles nothing. */
export const isAboutBill = ({ rule }: FlaggedCommand): boolean => ABOUT_BILL.has(rule);

const ABOUT_CUSTOMER: ReadonlySet<string | null> = new Set([
  'customer_not_found',
  CUSTOMER_REFUSED_RULE,
  'invoice_customer_required',
  'invoice_to_follow_requires_fiscal_id',
]);

/** The document can't be made out to the customer that the payment names. */
export const asksForCustomer = ({ kind, rule }: FlaggedCommand): boolean =>
  kind === 'recordPayment' && ABOUT_CUSTOMER.has(rule);

/** No money has changed hands yet. */
export const isInvoicedLater = (command: FlaggedCommand): boolean => paymentOf(command).method === 'fatturaASeguire';

export const GIVE_BACK = 'Rendi i soldi';
export const UNDO = 'Annulla l’incasso';

/**
 * The method may be missing from the input; undefined isn't in the list, so the terminal goes
 * unmentioned, as with cash.
 */
const ON_CARD: readonly (PaymentMethod | undefined)[] = ['card', 'debit'];

/** What somebody has to do who gives the money back. */
export function returnQuestion(db: LocalDb, command: FlaggedCommand) {
  const voiding = 'Se lo scontrino è uscito, la stampante ne fa adesso l’annullo. Non si torna indietro.';
  // With an invoice to follow there is nothing to hand back, so the question speaks of undoing and
  // names no amount.
  if (isInvoicedLater(command)) return { title: 'Annullare l’incasso?', text: voiding, answer: UNDO };
  // 5200 cents by card reads «Rendi €52,00 con carta, con lo storno sul terminale.», followed by
  // the warning about the receipt.
  const how = ON_CARD.includes(paymentOf(command).method) ? ', con lo storno sul terminale' : '';
  return { title: 'Rendere i soldi?', text: `Rendi ${paymentText(db, command)}${how}. ${voiding}`, answer: GIVE_BACK };
}
