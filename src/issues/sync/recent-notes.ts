/*
 * Gathers what the till recently settled otherwise than somebody had asked, and words it for the
 * sync icon and its list. readRecentNotes takes one snapshot from the memories of refusals, and
 * the other exports work on it: when to read again, which warning goes with the dot, and which
 * lines to show. Nothing here watches the clock, so a caller that keeps notes on screen has to
 * read them anew after the time given by msToExpiry. Names of tables, customers and dishes are
 * looked up when the lines are made, not when the snapshot is taken.
 */
import { displayNumberLabel } from '../../domain/orders/display-number';
import { readTables } from '../../store/catalogue/readers/places';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import {
  recentCustomerDemotionRefusals,
  recentMotherPrintNotices,
  recentOrderClosedElsewhere,
  recentTableMoveRefusals,
  recentlyTold,
  recentUnpaidClosings,
  TABLE_MOVE_REFUSAL_WINDOW_MS,
  type CustomerDemotionRefusal,
  type MotherPrintNotice,
  type OrderClosedElsewhere,
  type TableMoveRefusal,
  type UnpaidClosing,
} from '../../sync/outbox/queue/refusal-memories';
import { commandsAboutLine, type FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import { itemNameOf } from '../item-name';
import { flaggedKindLabel } from './flagged-text';
import { toldText, uncookedText } from './told-text';

/** What somebody did and the till settled otherwise by itself, in the last ten minutes. */
export interface RecentNotes {
  /**
   * Each field has to be a list whose entries have an updatedAt, because msToExpiry goes through
   * all the values alike.
   */
  tableMoves: readonly TableMoveRefusal[];
  customers: readonly CustomerDemotionRefusal[];
  printNotices: readonly MotherPrintNotice[];
  closedElsewhere: readonly OrderClosedElsewhere[];
  unpaidClosings: readonly UnpaidClosing[];
  told: readonly FlaggedCommand[];
}

/**
 * Print notices are read for a handheld alone. Elsewhere their list is empty, and the warning and
 * the lines about them fall away without another check.
 */
export const readRecentNotes = (db: LocalDb, isHandheld: boolean): RecentNotes => ({
  tableMoves: recentTableMoveRefusals(db),
  customers: recentCustomerDemotionRefusals(db),
  printNotices: isHandheld ? recentMotherPrintNotices(db) : [],
  closedElsewhere: recentOrderClosedElsewhere(db),
  unpaidClosings: recentUnpaidClosings(db),
  // What came too late for an order that was closed elsewhere is told together.
  told: recentlyTold(db).filter((told) => told.rule !== 'order_not_open' && !hasTableAgain(db, told)),
});

/**
 * False for an order that the till doesn't have, so its refused opening is still told.
 */
const hasTableAgain = (db: LocalDb, { kind, orderId }: FlaggedCommand): boolean =>
  kind === 'createOrder' && readOrder(db, orderId)?.tableId != null;

/**
 * Puts the next reading a little after the newest note runs out; at the very instant it might
 * still count as recent.
 */
const EXPIRY_GRACE_MS = 250;

/** When the notes are worth reading again; null without any. */
export function msToExpiry(notes: RecentNotes, now: number): number | null {
  const instants = Object.values(notes).flatMap((list: readonly { updatedAt: string }[]) =>
    list.map(({ updatedAt }) => Date.parse(updatedAt)),
  );
  // Without this, Math.max of nothing would make the age infinite and the answer 250 ms, a call to
  // read again with nothing to wait for.
  if (instants.length === 0) return null;
  // A note can be from a time when the clock of the device was ahead.
  const age = Math.max(0, now - Math.max(...instants));
  // Counted from the newest note, so older ones may run out earlier. With a window of 600000 ms
  // and a note 60000 ms old, the answer is 540250; a note older than the window gives just the 250
  // of grace.
  return Math.max(0, TABLE_MOVE_REFUSAL_WINDOW_MS - age) + EXPIRY_GRACE_MS;
}

/** What the icon's dot means; the first that applies. */
export function noteWarning({ printNotices, tableMoves, closedElsewhere, unpaidClosings, told }: RecentNotes): string {
  // The order of these checks is the priority, whatever the age of the notes: an unpaid closing
  // hides a failed table move. The texts begin with a comma because they continue other words.
  if (unpaidClosings.length > 0) return ', avviso: un conto chiuso non era pagato del tutto';
  if (told.length > 0) return ', avviso: un gesto non è andato com’era';
  if (printNotices.length > 0) return ', avviso: una comanda non è stata stampata';
  if (tableMoves.length > 0) return ', avviso: un cambio tavolo non è riuscito';
  return closedElsewhere.length > 0 ? ', avviso: un ordine è stato chiuso altrove' : '';
}

interface NoteLine {
  text: string;
  tone: 'muted' | 'danger';
}

/**
 * The lines follow the order of the list below, not their time and not the priority of
 * noteWarning. Print notices, told gestures and unpaid closings are marked as danger, the others
 * are muted.
 */
export function noteLines(db: LocalDb, locationId: string, notes: RecentNotes): NoteLine[] {
  const muted = (text: string): NoteLine => ({ text, tone: 'muted' });
  // One reading of the tables serves all the moves. A missing id or a table gone from the
  // catalogue gives undefined, and tableMoveText then speaks of the chosen table without naming
  // it.
  const tableNames = new Map(readTables(db, locationId).map(({ id, name }) => [id, name]));
  return [
    ...notes.tableMoves.map(({ tableId }) => muted(tableMoveText(tableNames.get(tableId ?? '')))),
    ...notes.customers.map(({ customerId }) => muted(customerText(db, locationId, customerId))),
    ...notes.printNotices.map(({ orderId, notice }): NoteLine => ({
      text: `${orderText(db, orderId)}, cassa: ${notice}`,
      tone: 'danger',
    })),
    ...notes.told.map((told): NoteLine => ({ text: toldText(db, told), tone: 'danger' })),
    ...notes.unpaidClosings.map((closing): NoteLine => ({ text: unpaidText(db, closing), tone: 'danger' })),
    ...notes.closedElsewhere.map((closed) => muted(closedElsewhereText(db, closed))),
  ];
}

const tableMoveText = (tableName: string | undefined): string =>
  tableName === undefined
    ? "Un cambio tavolo non è riuscito: il tavolo scelto era già occupato, l'ordine è rimasto al tavolo di prima."
    : `Il tavolo ${tableName} era già occupato: l'ordine è rimasto al tavolo di prima.`;

function customerText(db: LocalDb, locationId: string, customerId: string): string {
  // The refusal is worth telling even when the customer can't be found here; «Un cliente» then
  // stands in for the name.
  const name = customerLabel(readCustomer(db, locationId, customerId) ?? {}, 'Un cliente');
  return `${name} ha già documenti: non può tornare nominativo. Le modifiche di quel salvataggio non sono state applicate: riaprilo e rifalle senza togliere partita IVA e codice fiscale.`;
}

const unpaidText = (db: LocalDb, { orderId, isOpenAgain }: UnpaidClosing): string =>
  isOpenAgain
    ? `${orderText(db, orderId)} non era pagato del tutto: è di nuovo aperto, con quello che manca.`
    : `${orderText(db, orderId)} è stato chiuso con qualcosa ancora da pagare: controllalo su Brimel.`;

function closedElsewhereText(db: LocalDb, { orderId, kind, itemId, others }: OrderClosedElsewhere): string {
  // A null itemId means that the gesture was about no line. Otherwise the kind is compared too,
  // since one line can have several commands, such as its adding and a later change.
  const added = itemId === null ? undefined : commandsAboutLine(db, orderId, itemId).find((one) => one.kind === kind);
  const name = added && itemNameOf(db, added.id);
  // Without a command or a name for its dish, the text falls back to the label of the kind.
  const lost = name ? `${name} non è stato aggiunto` : `gesto non mandato: ${flaggedKindLabel(kind)}`;
  // Counts the gestures beyond the one that is named: 0 adds nothing, 1 gives « (e 1 altro
  // gesto)», 3 gives « (e 3 altri gesti)».
  const more = others === 0 ? '' : ` (e ${others} ${others === 1 ? 'altro gesto' : 'altri gesti'})`;
  const uncooked = itemId === null ? '' : uncookedText(db, orderId, itemId);
  return `${orderText(db, orderId)} chiuso altrove: ${lost}${more}.${uncooked}`;
}

function orderText(db: LocalDb, orderId: string | null): string {
  // No order, an unknown one and one without a number all read as a bare «Ordine», which still
  // fits at the head of the sentences above.
  const number = orderId === null ? null : readOrder(db, orderId)?.displayNumber;
  return number ? `Ordine ${displayNumberLabel(number)}` : 'Ordine';
}
