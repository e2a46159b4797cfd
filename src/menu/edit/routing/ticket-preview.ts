import { compareText } from '../../../domain/text-order';
import type { DepartmentsOfProduct } from '../../../store/catalogue/readers/departments';
import type {
  CatalogDepartment,
  CatalogPrinter,
  CatalogProduct,
  CatalogTerminalRoute,
} from '../../../store/catalogue/records';
import type { TicketItem } from '../../../sync/gestures/kitchen/order-ticket';
import { idsWithRole, type DepartmentRoles } from './department-roles';

type TicketRoute = Pick<CatalogTerminalRoute, 'printerId' | 'departmentId'>;
type TicketPrinter = Pick<CatalogPrinter, 'id' | 'name'>;

/** Where this till's kitchen tickets come out. */
export interface TicketRouting {
  routes: readonly TicketRoute[];
  printers: readonly TicketPrinter[];
}

/** How an order is spread over the printers: whoever prints knows it. */
export type RouteItems = (order: { items: readonly TicketItem[]; routes: readonly TicketRoute[] }) => readonly {
  departmentId: string;
  items: readonly (Pick<TicketItem, 'name' | 'quantity'> & { main: boolean })[];
}[];

export const terminalTicketRoutes = (
  routes: readonly CatalogTerminalRoute[],
  terminalId: string | null,
): TicketRoute[] =>
  routes
    .filter((route) => route.terminalId === terminalId)
    .map(({ printerId, departmentId }) => ({ printerId, departmentId }));

/** The printers of some departments, each once. */
export function printerNamesFor(departmentIds: readonly string[], { routes, printers }: TicketRouting): string[] {
  const used = new Set(
    routes.filter(({ departmentId }) => departmentIds.includes(departmentId)).map(({ printerId }) => printerId),
  );
  return [...new Set(printers.filter(({ id }) => used.has(id)).map(({ name }) => name))].sort(compareText);
}

export interface ComandaSummary {
  primary: CatalogDepartment[];
  secondary: CatalogDepartment[];
  printers: string[];
}

export function comandaSummary(
  roles: DepartmentRoles,
  departments: readonly CatalogDepartment[],
  routing: TicketRouting,
): ComandaSummary {
  const primary = departments.filter(({ id }) => roles[id] === 'primary');
  const secondary = departments.filter(({ id }) => roles[id] === 'secondary');
  const ids = [...primary, ...secondary].map(({ id }) => id);
  return { primary, secondary, printers: printerNamesFor(ids, routing) };
}

/** Another dish of the order that is shown. */
export interface ComandaCompanion extends DepartmentsOfProduct {
  name: string;
}

interface CompanionFacts {
  /** Null for a product that doesn't exist yet. */
  productId: string | null;
  roles: DepartmentRoles;
  departments: readonly CatalogDepartment[];
  products: readonly Pick<CatalogProduct, 'id' | 'name'>[];
  departmentsOf(productId: string): DepartmentsOfProduct;
}

/** A department that only looks on prints nothing by itself: each such one gets a dish that it cooks. */
export function previewCompanions(facts: CompanionFacts): ComandaCompanion[] {
  const { productId, roles, departments, products, departmentsOf } = facts;
  const free = products.filter(({ id }) => id !== productId).sort((a, b) => compareText(a.name, b.name));
  return departments
    .filter(({ id }) => roles[id] === 'secondary')
    .flatMap((department) => {
      const index = free.findIndex(({ id }) => departmentsOf(id).primaryDepartmentIds.includes(department.id));
      return index < 0 ? [] : free.splice(index, 1);
    })
    .map(({ id, name }) => ({ name, ...departmentsOf(id) }));
}

export interface ComandaSheet {
  departmentId: string;
  departmentName: string;
  printerNames: string[];
  lines: { name: string; quantity: number; main: boolean }[];
}

interface PreviewFacts {
  productName: string;
  roles: DepartmentRoles;
  companions: readonly ComandaCompanion[];
  departments: readonly CatalogDepartment[];
  routing: TicketRouting;
}

/** What the printers of this till would print of the product and its companions, a sheet for each department. */
export function comandaPreview(
  { productName, roles, companions, departments, routing }: PreviewFacts,
  routeItems: RouteItems,
): ComandaSheet[] {
  const product = {
    name: productName,
    primaryDepartmentIds: idsWithRole(roles, 'primary'),
    secondaryDepartmentIds: idsWithRole(roles, 'secondary'),
  };
  const items = [...companions, product].map((dish) => ({ ...dish, quantity: 1, note: null, modifiers: [] }));
  const placeOf = (id: string) => {
    const place = departments.findIndex((department) => department.id === id);
    return place < 0 ? departments.length : place;
  };
  const sheets = new Map<string, ComandaSheet>();
  for (const { departmentId, items: lines } of routeItems({ items, routes: routing.routes })) {
    if (sheets.has(departmentId)) continue;
    sheets.set(departmentId, {
      departmentId,
      departmentName: departments.find(({ id }) => id === departmentId)?.name ?? '',
      printerNames: printerNamesFor([departmentId], routing),
      lines: lines.map(({ name, quantity, main }) => ({ name, quantity, main })),
    });
  }
  return [...sheets.values()].sort((a, b) => placeOf(a.departmentId) - placeOf(b.departmentId));
}
