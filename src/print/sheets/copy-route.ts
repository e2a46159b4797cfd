/*
 * Finds the printer for a courtesy copy in two lookups: the kind gives a system department, and
 * the id of that department gives a route on this till. A lookup that fails ends the search with
 * its own reason, and `missing` tells the caller which link is absent.
 */
import { COPY_LABELS, type CopyKind } from '../../printers/copies/copy-request';
import { copiesOf, type TicketRoute } from '../../printers/sheets/route-items';
import type { CatalogDepartment, DepartmentSystemType } from '../../store/catalogue/records';

export type CopyRoute =
  | { ok: true; departmentId: string; printerId: string; copies: number }
  | { ok: false; reason: string; missing: 'department' | 'printer' | null };

/** The department whose printer makes the copy. */
export const copyRouteKind = (kind: CopyKind): DepartmentSystemType => (kind === 'gift_card' ? 'prebill' : kind);

export function resolveCopyRoute(
  kind: CopyKind,
  departments: readonly CatalogDepartment[],
  routes: readonly TicketRoute[],
): CopyRoute {
  const routeKind = copyRouteKind(kind);
  // A gift card goes through the pre-bill department, so its reason names «Preconto» too.
  const name = `«${COPY_LABELS[routeKind]}»`;
  const department = departments.find(({ systemType }) => systemType === routeKind);
  if (!department) {
    return { ok: false, reason: `questa sede non ha il reparto di sistema ${name}`, missing: 'department' };
  }
  // The first route of the department wins; further ones get no copy.
  const route = routes.find(({ departmentId }) => departmentId === department.id);
  if (!route) {
    return { ok: false, reason: `nessuna stampante è associata a ${name} su questa cassa`, missing: 'printer' };
  }
  return { ok: true, departmentId: department.id, printerId: route.printerId, copies: copiesOf(route.copies) };
}
