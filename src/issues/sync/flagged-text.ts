import type { CommandKind, KindWith } from '../../domain/commands/command-kinds';
import { clockTime } from '../../domain/time/clock-time';
import { displayNumberLabel } from '../../domain/orders/display-number';
import type { WorkOrder } from '../../store/orders/work-order';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { ruleText } from '../../sync/refusals/rule-text';

/** Field work tells of its own in its own screens. */
type TillCommand = Exclude<CommandKind, KindWith<'fieldWork'>>;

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

const LABELS_BY_KIND: ReadonlyMap<string, string> = new Map(Object.entries(KIND_LABELS));

export const flaggedKindLabel = (kind: string): string => LABELS_BY_KIND.get(kind) ?? kind;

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
