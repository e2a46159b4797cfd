import { clockTime } from '../../domain/time/clock-time';
import { displayNumberLabel } from '../../orders/order-texts';
import type { WorkOrder } from '../../store/orders/work-order';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { ruleText } from '../../sync/refusals/rule-text';

const FLAGGED_KIND_LABELS: ReadonlyMap<string, string> = new Map([
  ['createOrder', "apertura dell'ordine"],
  ['addOrderItem', 'aggiunta di una riga'],
  ['removeOrderItem', 'rimozione di una riga'],
  ['closeOrder', "chiusura dell'ordine"],
  ['updateOrderItem', 'modifica di una riga'],
  ['setOrderNote', "nota dell'ordine"],
  ['addFreeOrderItem', 'prodotto libero'],
  ['applyOrderDiscount', 'sconto'],
  ['addOrderCourse', 'nuovo «segue»'],
  ['sendOrderCourse', '«vai con»'],
  ['submitOrder', "invio dell'ordine"],
  ['recordPrintedReceipt', 'registrazione di un documento fiscale su Brimel'],
]);

export const flaggedKindLabel = (kind: string): string => FLAGGED_KIND_LABELS.get(kind) ?? kind;

type Tables = readonly { id: string; name: string }[];

/** What got stuck, where and when, and what the cloud had against it. */
export function flaggedText(
  command: FlaggedCommand,
  openOrders: readonly Pick<WorkOrder, 'id' | 'displayNumber' | 'tableId'>[],
  tables: Tables,
): string {
  const order = openOrders.find(({ id }) => id === command.orderId);
  const place = order ? placeOf(order, tables) : placeWithoutOrder(command.kind);
  const facts = [flaggedKindLabel(command.kind), place, clockTime(command.updatedAt)].filter(Boolean);
  const reason = ruleText(command.rule) || 'nessuna risposta utile dal server, tentativi esauriti.';
  return `${facts.join(' · ')} — ${reason}`;
}

function placeOf({ displayNumber, tableId }: Pick<WorkOrder, 'displayNumber' | 'tableId'>, tables: Tables): string {
  if (displayNumber) return `ordine ${displayNumberLabel(displayNumber)}`;
  const table = tables.find(({ id }) => id === tableId);
  return table ? `tavolo ${table.name}` : 'ordine al banco, numero al sync';
}

const placeWithoutOrder = (kind: string): string =>
  kind === 'recordPrintedReceipt' ? 'vedi la schermata Hub' : 'un ordine non più in sala';
