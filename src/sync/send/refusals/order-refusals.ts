import { OrderStatus } from '../../../api/schema-enums';
import { log } from '../../../platform/log';
import { isHandheldDevice } from '../../../store/settings/session-choice';
import { markPaymentRefused } from '../../../store/payments/local-payment';
import { discardFlagged, markRetryWithoutField } from '../../outbox/queue/command-moves';
import { paymentKeyOf } from '../payment-key';
import { closeOrderClosedElsewhere } from './closed-elsewhere';
import { closed, flagged, flagTextOf, retried, type RefusalReading } from './refusal';
import { domainRuleOf, paymentRefusalOf, tableRefusalOf } from './refusal-rules';

export const readPaymentRefusal: RefusalReading = (refusal) => {
  const { db, command, error } = refusal;
  const orderIsUnknown = domainRuleOf(error) === 'order_not_found' && !isHandheldDevice(db);
  const rule = paymentRefusalOf(error) ?? (orderIsUnknown ? 'order_not_found' : null);
  if (rule === null) return null;
  const paymentId = paymentKeyOf(command.variables);
  return flagged(refusal, rule, 'sync: incasso rifiutato dal server, comando segnalato', () => {
    if (paymentId) markPaymentRefused(db, paymentId, rule, command.id, new Date().toISOString());
  });
};

/** An older cloud knows no courses: better the dish without its course than no dish. */
export const readUnknownCourseField: RefusalReading = ({ db, command: { id, orderId }, error }) => {
  if (!error.message.includes('Field "courseItemId" is not defined by type "AddOrderItemInput"')) return null;
  log.warn('sync: API senza segue, il piatto riparte senza courseItemId', { id, orderId });
  markRetryWithoutField(db, id, 'courseItemId', error.message);
  return 'retried';
};

/** What the cloud says of a table that was joined, split or carried off before it heard of the order. */
const TABLE_GONE = 'TABLE_NOT_ORDERABLE';

/** The guests still sit somewhere: their order opens without a table, and what they ordered and paid arrives. */
export const readLostTable: RefusalReading = ({ db, command: { id, orderId }, error }) => {
  if (error.code !== TABLE_GONE) return null;
  log.warn('sync: il tavolo non c’è più, l’ordine si apre senza', { id, orderId });
  markRetryWithoutField(db, id, 'tableId', error.message);
  return 'retried';
};

/** The order stays where it is, and what else was done on it goes on. */
export const readOccupiedTable: RefusalReading = (refusal) => {
  const { db, command, error } = refusal;
  const rule = error.code === TABLE_GONE ? 'table_occupied' : tableRefusalOf(error);
  const text = 'sync: tavolo occupato nel frattempo, spostamento scartato — la corsia riparte';
  return rule && flagged(refusal, rule, text, () => discardFlagged(db, command.id));
};

/** Refusals of what has come about without the command. */
const NOT_NEEDED: Partial<Record<string, string>> = {
  'sendOrderCourse course_has_no_items': 'sync: portata senza righe, niente da mandare in cucina — comando chiuso',
  'removeOrderItem item_already_deleted': "sync: riga già tolta dall'ordine — comando chiuso",
  // The cloud has spread a discount over fewer VAT rates than the till.
  'removeOrderItem order_item_not_found': 'sync: il server non ha questa riga, niente da togliere — comando chiuso',
};

export const readOrderRule: RefusalReading = (refusal) => {
  const { db, command, error } = refusal;
  const { id, kind, orderId } = command;
  const rule = domainRuleOf(error);
  if (rule === null) return null;

  const notNeeded = NOT_NEEDED[`${kind} ${rule}`];
  // What a handheld has added may still be on its way from the mother till.
  const mayStillCome = rule === 'order_item_not_found' && isHandheldDevice(db);
  if (notNeeded !== undefined && !mayStillCome) {
    log.info(notNeeded, { id, orderId });
    return closed(refusal);
  }
  // Of two tills that see a bill paid in full, both close the order. Given up, the later one has the order read again.
  if (kind === 'closeOrder' && error.extensions?.currentStatus === OrderStatus.Closed) {
    return flagged(refusal, rule, 'sync: ordine già chiuso altrove, chiusura scartata', () => discardFlagged(db, id));
  }
  const isOver = rule === 'order_not_open' || (rule === 'order_reconcile_conflict' && kind === 'cancelOrder');
  if (isOver && orderId !== null) {
    const status = error.extensions?.currentStatus === 'canceled' ? OrderStatus.Canceled : OrderStatus.Closed;
    const text = flagTextOf(rule, refusal);
    if (db.transaction(() => closeOrderClosedElsewhere(db, orderId, text, status))) {
      log.warn('sync: ordine chiuso altrove, chiuso anche qui e corsia scartata', { id, kind, orderId });
      return 'flagged';
    }
  }
  if (rule === 'order_not_found' && isHandheldDevice(db)) {
    return retried(refusal, 'sync: ordine non (ancora) sul server dal palmare, si ritenta');
  }
  return flagged(refusal, rule, 'sync: comando rifiutato da una regola, segnalato');
};
