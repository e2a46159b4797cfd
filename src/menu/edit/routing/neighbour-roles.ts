import type { SalesChannel } from '../../../api/schema-enums';
import type { PosChannel } from '../../../store/catalogue/kinds';
import { productDepartmentsFor } from '../../../store/catalogue/readers/departments';
import type { LocalDb } from '../../../store/local-db';
import { sectionsOf } from '../rules/sections';
import { rolesOf, type DepartmentRoles } from './department-roles';

/** Who cooks most dishes of a category, which may be nobody; null for a category without any. */
export function neighbourRoles(
  db: LocalDb,
  locationId: string,
  channel: SalesChannel,
  categoryId: string,
): DepartmentRoles | null {
  const alike = new Map<string, { roles: DepartmentRoles; dishes: number }>();
  const sections = sectionsOf(db, locationId, channel as PosChannel, categoryId);
  for (const { id } of sections.flatMap(({ products }) => products)) {
    const roles = rolesOf(productDepartmentsFor(db, locationId, id));
    const key = JSON.stringify(Object.entries(roles).sort());
    alike.set(key, { roles, dishes: (alike.get(key)?.dishes ?? 0) + 1 });
  }
  const [usual] = [...alike.values()].sort((one, other) => other.dishes - one.dishes);
  return usual?.roles ?? null;
}
