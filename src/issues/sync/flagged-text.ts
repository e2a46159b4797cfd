/*
 * Builds the sentence that tells a person about a refused command: facts joined by commas, a
 * colon, then a reason. flaggedText takes the facts from the command and from the local store, and
 * finds the reason in one of three ways: a missing permission, a payment, or the plain text of the
 * rule. The wording of money comes from the payment module, while the place is worked out from the
 * command's lane. Nothing is kept between calls, so the same command can read differently once the
 * order, the queue or the person at work has changed.
 */
import type { CommandKind, KindWith } from '../../domain/commands/command-kinds';
import { isRecord, parseJson } from '../../domain/json';
import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { readTables } from '../../store/catalogue/readers/places';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import { readOrder } from '../../store/orders/work-order';
import { readLocalPayment } from '../../store/payments/local-payment';
import { PERMISSION_MISSING_RULE } from '../../sync/outbox/queue/command-state';
import { leavesInAnyName } from '../../sync/outbox/queue/lent-names';
import { queuedInLane, type FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { ruleText } from '../../sync/refusals/rule-text';
import { receiptCentsOf } from '../receipt-amount';
import { paymentReason, paymentText } from './payment-question';

/** Field work tells of its own in its own screens. */
type TillCommand = Exclude<CommandKind, KindWith<'fieldWork'>>;

/**
 * The satisfies clause makes a till command without a label a type error, and likewise a label for
 * a kind that isn't one.
 */
const KIND_LABELS = {
  createOrder: "apertura dell'ordine",
  addOrderItem: 'aggiunta di una riga',
  removeOrderItem: 'rimozione di una riga',
  closeOrder: "chiusura dell'ordine",
  updateOrderItem: 'modifica di una riga',
  setOrderNote: "nota dell'ordine",
  addFreeOrderItem: 'prodotto libero',
  applyOrderDiscount: 'sconto',
  addOrderCourse: 'nuovo «segue»',
  sendOrderCourse: '«vai con»',
  submitOrder: "invio dell'ordine",
  recordPrintedReceipt: 'registrazione di un documento fiscale su Brimel',
  recordPayment: 'incasso',
  createCustomer: 'nuovo cliente',
  updateCustomer: 'modifica di un cliente',
  cancelOrder: "annullo dell'ordine",
  setOrderItemModifiers: 'scelte di una riga',
  reorderOrderItems: 'spostamento di righe',
  recordReceiptSentToPrinter: 'avviso di uno scontrino in stampa',
  recordReceiptPrintFailure: 'avviso di uno scontrino non stampato',
  requestUrgentReceipt: 'scontrino chiesto subito',
  createLiteCustomer: 'nuovo cliente',
  createContact: 'nuovo contatto',
  updateContact: 'modifica di un contatto',
  createAddress: 'nuovo indirizzo',
  promoteCustomer: 'scheda completa di un cliente',
  setOrderPickup: 'ritiro',
  setOrderDelivery: 'consegna a domicilio',
  moveOrderToTable: 'cambio di tavolo',
  setOrderPeople: 'numero di coperti',
  updateAddress: 'modifica di un indirizzo',
  recordFiscalDayClose: 'registrazione di una chiusura fiscale su Brimel',
  setCustomerArchived: 'archiviazione di un cliente',
  setOrderCustomer: "cliente dell'ordine",
  attachReceiptDigitalCopy: 'copia digitale di uno scontrino',
  recordReceiptDigitalCopyFailure: 'avviso di una copia digitale mancante',
  discardOrder: "scarto dell'ordine",
  recordFiscalZReport: 'registrazione di un rapporto Z su Brimel',
} satisfies Record<TillCommand, string>;

/**
 * A kind from the queue is any string. A Map finds just the entries put in it, where indexing the
 * object with "constructor" would find an inherited member.
 */
const LABELS_BY_KIND: ReadonlyMap<string, string> = new Map(Object.entries(KIND_LABELS));

/**
 * A kind without a label, such as one of field work, is told by its raw name.
 */
export const flaggedKindLabel = (kind: string): string => LABELS_BY_KIND.get(kind) ?? kind;

/** What got stuck, where and when, and what the cloud had against it. */
export function flaggedText(db: LocalDb, command: FlaggedCommand): string {
  const isPayment = command.kind === 'recordPayment';
  const what = isPayment ? paymentText(db, command) : flaggedKindLabel(command.kind);
  // Null means that no receipt amount was found; amount is then false and drops out below. The
  // test is against null, so a receipt of 0 cents is still formatted.
  const receiptCents = receiptCentsOf(db, command.id);
  const amount = receiptCents !== null && formatCents(receiptCents);
  // The order of this list is the order in the sentence. Empty facts are removed before joining,
  // so a receipt of 5200 cents without a place goes from "€52,00" straight to the time, with no
  // stray comma.
  const facts = [what, amount, placeText(db, command), clockTime(command.occurredAt)].filter(Boolean);
  // Comes before any other reason, for payments too, because this text depends on who is at work
  // and not on the rule alone.
  if (command.rule === PERMISSION_MISSING_RULE) return `${facts.join(', ')}: ${waitingText(db, command)}`;
  const reason = isPayment ? paymentReason(db, command) : ruleText(command.rule);
  // An empty reason would leave the sentence hanging at its colon, hence || and not ??.
  return `${facts.join(', ')}: ${reason || ruleText('command_unsendable')}`;
}

/** Whoever is at work lends nobody their rights without knowing. Only for want of a right money waits behind a gesture. */
function waitingText(db: LocalDb, { id, orderId, madeByUserId }: FlaggedCommand): string {
  const atWork = readSetting(db, SETTING_KEYS.permissionsOf);
  // Both people must be known for the gesture to count as somebody else's. Made by luca with
  // nobody at work, it is told as one's own.
  const isOfOthers = madeByUserId !== null && atWork !== null && madeByUserId !== atWork;
  const behind = queuedInLane(db, orderId).filter(({ kind }) => kind === 'recordPayment');
  // Several payments in the lane are listed with commas. None gives an empty string, and the whole
  // «Dietro aspetta» sentence falls away.
  const money = behind.map(({ variables }) => paymentText(db, { variables })).join(', ');
  // A command that can leave in any name goes by itself once somebody with the right is there; the
  // others wait for that person to press «Ritenta».
  const next = WAITS_FOR[leavesInAnyName(db, id) ? 'whoeverMay' : 'theirWord'];
  return [
    isOfOthers
      ? `chi lo ha fatto non ne ha il permesso. Se tu puoi, mandalo con «Ritenta»${next.ofOthers}`
      : `${ruleText(PERMISSION_MISSING_RULE)} ${next.own}`,
    money && `Dietro aspetta l’incasso di ${money}.`,
  ]
    .filter(Boolean)
    .join(' ');
}

/**
 * The two endings are joined differently: own is a full sentence set after a space, while ofOthers
 * goes on from a sentence that has no full stop yet, so it must begin with its punctuation.
 */
const WAITS_FOR = {
  whoeverMay: {
    own: 'Parte da solo appena è al lavoro chi può farlo.',
    ofOthers: '; se no, parte da solo appena prende la cassa chi può farlo.',
  },
  theirWord: { own: 'Chi può farlo lo manda con «Ritenta».', ofOthers: '.' },
};

/** "tavolo 4", or else whose order or data it is; empty for what belongs to none. */
export function placeText(db: LocalDb, { orderId, variables }: Pick<FlaggedCommand, 'orderId' | 'variables'>): string {
  // What is told of a receipt has its payment's lane.
  const order = readOrder(db, readLocalPayment(db, orderId)?.orderId ?? orderId);
  // A lane without an order may be a customer's, as with updateCustomer, whose lane is the
  // customer's id.
  if (order === null) return customerNameOf(db, orderId, variables);
  // A table that is no longer in the catalogue isn't found, and the text moves on to the
  // customer's name and then to the order's number.
  const table = order.tableId && readTables(db, order.locationId).find(({ id }) => id === order.tableId);
  if (table) return `tavolo ${table.name}`;
  if (order.customerName) return order.customerName;
  return order.displayNumber ? `ordine ${displayNumberLabel(order.displayNumber)}` : 'ordine al banco';
}

/**
 * The variables are JSON text, so their shape is checked before locationId is read. An unknown
 * customer ends in an empty label, which flaggedText drops and the troubles replace with «Cassa».
 */
function customerNameOf(db: LocalDb, lane: string, variables: string): string {
  const input = parseJson(variables);
  const locationId = isRecord(input) && typeof input.locationId === 'string' ? input.locationId : '';
  return customerLabel(readCustomer(db, locationId, lane) ?? {}, '');
}
