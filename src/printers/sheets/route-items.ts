import type { TicketItem, TicketModifier } from '../../sync/gestures/kitchen/order-ticket';

/** `main` is what the department cooks; the rest only tells it what else goes to the table. */
export interface RoutedItem extends TicketItem {
  main: boolean;
  modifiers: readonly (TicketModifier & { main: boolean })[];
}

export interface TicketRoute {
  printerId: string;
  departmentId: string;
  copies?: number;
}

/** What one department finds on its printer. */
export interface RoutedSheet extends Required<TicketRoute> {
  items: RoutedItem[];
}

/** The sheets of an order, one for each printer and department that has something to cook. */
export function routeTicketItems({
  items,
  routes,
}: {
  items: readonly TicketItem[];
  routes: readonly TicketRoute[];
}): RoutedSheet[] {
  const sheets = new Map<string, RoutedSheet>();
  for (const { printerId, departmentId, copies } of routes) {
    const place = `${printerId} ${departmentId}`;
    if (sheets.has(place)) continue;
    sheets.set(place, { printerId, departmentId, copies: copiesOf(copies), items: itemsFor(departmentId, items) });
  }
  return [...sheets.values()].filter((sheet) => sheet.items.length > 0);
}

/** A route that says nothing sensible still wants its sheet. */
export const copiesOf = (copies: number | null | undefined): number =>
  Number.isInteger(copies) ? Math.max(1, copies!) : 1;

function itemsFor(departmentId: string, items: readonly TicketItem[]): RoutedItem[] {
  const isCookedHere = ({ primaryDepartmentIds = [] }: Pick<TicketModifier, 'primaryDepartmentIds'>) =>
    primaryDepartmentIds.includes(departmentId);
  const routed = items.map((item): RoutedItem => ({
    ...item,
    main: isCookedHere(item),
    modifiers: item.modifiers.map((modifier) => ({ ...modifier, main: isCookedHere(modifier) })),
  }));
  const hasWork = (item: RoutedItem) => item.main || item.modifiers.some((modifier) => modifier.main);
  if (!routed.some(hasWork)) return [];

  return routed
    .filter((item) => item.courseMarker || hasWork(item) || item.secondaryDepartmentIds.includes(departmentId))
    .filter((item, at, shown) => !item.courseMarker || (at + 1 < shown.length && !shown[at + 1]!.courseMarker));
}
