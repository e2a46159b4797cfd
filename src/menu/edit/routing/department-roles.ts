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

/** What the cloud has to be told, when it may hold any of `before`. */
export function departmentChanges(before: readonly DepartmentRoles[], after: DepartmentRoles) {
  return {
    set: Object.entries(after)
      .filter(([id, role]) => before.some((roles) => roles[id] !== role))
      .map(([departmentId, role]) => ({ departmentId, role }))
      .sort((a, b) => compareText(a.departmentId, b.departmentId)),
    unset: [...new Set(before.flatMap((roles) => Object.keys(roles)))].filter((id) => !(id in after)).sort(compareText),
  };
}

export const idsWithRole = (roles: DepartmentRoles, role: DepartmentRole): string[] =>
  Object.keys(roles)
    .filter((id) => roles[id] === role)
    .sort(compareText);

/** Those of the kitchen, by name. */
export const preparationDepartments = (departments: readonly CatalogDepartment[]): CatalogDepartment[] =>
  departments.filter(({ systemType }) => systemType === null).sort((a, b) => compareText(a.name, b.name));
