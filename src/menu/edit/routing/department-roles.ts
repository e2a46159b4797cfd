import type { DepartmentRole } from '../../../api/schema-enums';
import { compareText } from '../../../domain/text-order';
import type { DepartmentsOfProduct } from '../../../store/catalogue/readers/departments';
import type { CatalogDepartment } from '../../../store/catalogue/records';

/** What each department is to a product; one that has nothing to do with it is missing. */
export type DepartmentRoles = Readonly<Record<string, DepartmentRole>>;

const all = (ids: readonly string[], role: DepartmentRole) => ids.map((id) => [id, role] as const);

/** A department that both cooks it and looks on cooks it. */
export const rolesOf = ({ primaryDepartmentIds, secondaryDepartmentIds }: DepartmentsOfProduct): DepartmentRoles =>
  Object.fromEntries([...all(secondaryDepartmentIds, 'secondary'), ...all(primaryDepartmentIds, 'primary')]);

export function withRole(roles: DepartmentRoles, departmentId: string, role: DepartmentRole | null): DepartmentRoles {
  const { [departmentId]: _, ...others } = roles;
  return role === null ? others : { ...others, [departmentId]: role };
}

/** What the cloud has to be told. */
export function departmentChanges(before: DepartmentRoles, after: DepartmentRoles) {
  const byId = (roles: DepartmentRoles) => Object.entries(roles).sort(([a], [b]) => compareText(a, b));
  return {
    set: byId(after)
      .filter(([id, role]) => before[id] !== role)
      .map(([departmentId, role]) => ({ departmentId, role })),
    unset: byId(before).flatMap(([id]) => (id in after ? [] : [id])),
  };
}

export const idsWithRole = (roles: DepartmentRoles, role: DepartmentRole): string[] =>
  Object.keys(roles)
    .filter((id) => roles[id] === role)
    .sort(compareText);

/** Those of the kitchen, by name. */
export const preparationDepartments = (departments: readonly CatalogDepartment[]): CatalogDepartment[] =>
  departments.filter(({ systemType }) => systemType === null).sort((a, b) => compareText(a.name, b.name));
