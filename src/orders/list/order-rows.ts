import { OrderStatus } from '../../api/schema-enums';
import { counted } from '../../domain/counted';
import { joined } from '../../domain/joined';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { formatEuro } from '../../ui/kit/text/euro';
import type { Badge } from '../../ui/pages/list/list-row';
import { elapsedText } from '../elapsed-text';
import { whereOf, type OrderPlace } from '../where-of';
import type { ListedOrder } from './listed-orders';

type Tables = Parameters<typeof whereOf>[1];

export interface OrderListRow extends OrderPlace {
  id: string;
  number: string;
  people: number;
  totalCents: number;
  openedAt: Date;
  badges: readonly Badge[];
}

/** How lists name an order that may have no number yet. */
export const listedNumber = (displayNumber: string | null): string =>
  displayNumber === null ? 'in attesa di numero' : displayNumberLabel(displayNumber);

export function openOrderPills({ paidCents, unsentLines }: Pick<ListedOrder, 'paidCents' | 'unsentLines'>): Badge[] {
  const pills: Badge[] = [];
  if ((paidCents ?? 0) > 0) pills.push({ label: 'Al conto', tone: 'info' });
  if (unsentLines > 0) pills.push({ label: 'Da inviare', tone: 'warning' });
  return pills;
}

/** A table is known by its number; what leaves the house, by whoever gets it. */
const titleOf = ({ title, place }: OrderPlace, customerName: string | null): string =>
  place === 'Asporto' || place === 'Domicilio' ? joined(' · ', title, customerName) : title;

type AnyOrder = Pick<ListedOrder, 'channel' | 'createdAt' | 'displayNumber' | 'id' | 'tableId' | 'totalCents'>;

/** What every list says of an order. */
export const orderRow = (order: AnyOrder, tables: Tables): OrderListRow => ({
  ...whereOf(order, tables),
  id: order.id,
  number: listedNumber(order.displayNumber),
  people: 0,
  totalCents: order.totalCents,
  openedAt: new Date(order.createdAt),
  badges: [],
});

/** The till knows more of its own. */
export function localRow(order: ListedOrder, tables: Tables, isOpen: boolean): OrderListRow {
  const row = orderRow(order, tables);
  const badges = isOpen ? openOrderPills(order) : [];
  return { ...row, title: titleOf(row, order.customerName), people: order.people, badges };
}

/** The second line of a row. */
export function rowDetails({ number, place, people, openedAt }: OrderListRow, now: Date): string {
  const covers = place === 'Sala' && people > 0 ? counted(people, 'coperto', 'coperti') : null;
  return joined(' · ', number, place, covers, elapsedText(openedAt, now));
}

/** What a search says that finds nothing: the list may be full. */
export const NOTHING_FOUND = 'Nessun ordine trovato.';

export function searchRows(rows: readonly OrderListRow[], text: string): readonly OrderListRow[] {
  const needle = text.trim().toLowerCase();
  if (needle === '') return rows;
  return rows.filter(({ title, number, place }) => `${title} ${number} ${place}`.toLowerCase().includes(needle));
}

/** "3 di 10 ordini · € 45,00" */
export function rowsSummary(shown: readonly OrderListRow[], rowCount: number): string {
  const cents = shown.reduce((sum, { totalCents }) => sum + totalCents, 0);
  return `${shown.length} di ${counted(rowCount, 'ordine', 'ordini')} · ${formatEuro(cents)}`;
}

/** The tabs of what this till holds. */
export const LOCAL_TABS = ['open', 'closed', 'canceled'] as const;
export type LocalTab = (typeof LOCAL_TABS)[number];
export type OrdersTab = LocalTab | 'discarded';

const ONLY_HERE = 'Solo gli ordini passati da questa cassa: l’elenco completo è su Brimel.';

interface TabFacts {
  label: string;
  emptyTitle: string;
  /** Which orders these are, where they aren't all of them. */
  note?: string;
}

export const ORDER_TABS: Readonly<Record<OrdersTab, TabFacts>> = {
  open: { label: 'Aperti', emptyTitle: 'Nessun ordine aperto.' },
  closed: { label: 'Chiusi', emptyTitle: 'Nessun ordine chiuso su questa cassa.', note: ONLY_HERE },
  canceled: { label: 'Annullati', emptyTitle: 'Nessun ordine annullato su questa cassa.', note: ONLY_HERE },
  discarded: { label: 'Scartati', emptyTitle: 'Nessun ordine scartato.' },
};

export const LOCAL_TAB_STATUS: Readonly<Record<LocalTab, OrderStatus>> = {
  open: OrderStatus.Open,
  closed: OrderStatus.Closed,
  canceled: OrderStatus.Canceled,
};
