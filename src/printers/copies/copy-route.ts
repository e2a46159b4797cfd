import type { CopyKind, CopyRoute } from '../../checkout/services/checkout-printing';
import type { CatalogDepartment, DepartmentSystemType } from '../../store/catalogue/records';
import { copiesOf, type TicketRoute } from '../sheets/route-items';

export const COPY_LABELS: Record<CopyKind, string> = {
  receipt_copy: 'Copia scontrino',
  invoice_copy: 'Copia fattura',
  prebill: 'Preconto',
  gift_card: 'Gift card',
};

/** The department whose printer makes the copy. */
export const copyRouteKind = (kind: CopyKind): DepartmentSystemType => (kind === 'gift_card' ? 'prebill' : kind);

export function resolveCopyRoute(
  kind: CopyKind,
  departments: readonly CatalogDepartment[],
  routes: readonly TicketRoute[],
): CopyRoute {
  const routeKind = copyRouteKind(kind);
  const name = `«${COPY_LABELS[routeKind]}»`;
  const department = departments.find(({ systemType }) => systemType === routeKind);
  if (!department) {
    return { ok: false, reason: `questa sede non ha il reparto di sistema ${name}`, missing: 'department' };
  }
  const route = routes.find(({ departmentId }) => departmentId === department.id);
  if (!route) {
    return { ok: false, reason: `nessuna stampante è associata a ${name} su questa cassa`, missing: 'printer' };
  }
  return { ok: true, departmentId: department.id, printerId: route.printerId, copies: copiesOf(route.copies) };
}
