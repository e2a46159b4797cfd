import { compareText } from '../../../domain/text-order';
import type { LocalDb } from '../../local-db';
import { readCatalog, readCatalogAs } from '../catalogue-store';
import type { CatalogProductDepartment } from '../records';

export const readDepartments = (db: LocalDb, locationId: string) => readCatalog(db, 'department', locationId);

export interface DepartmentsOfProduct {
  primaryDepartmentIds: readonly string[];
  secondaryDepartmentIds: readonly string[];
}

const NO_DEPARTMENTS: DepartmentsOfProduct = { primaryDepartmentIds: [], secondaryDepartmentIds: [] };

/** Which kitchen departments prepare the product: asked for every line that is ordered. */
export const productDepartmentsFor = (
  db: LocalDb,
  locationId: string,
  productId: string | null,
): DepartmentsOfProduct =>
  readCatalogAs(db, 'productDepartment', locationId, 'by product', departmentsByProduct).get(productId ?? '') ??
  NO_DEPARTMENTS;

function departmentsByProduct(links: readonly CatalogProductDepartment[]): ReadonlyMap<string, DepartmentsOfProduct> {
  const byProduct = new Map<string, { primaryDepartmentIds: string[]; secondaryDepartmentIds: string[] }>();
  for (const { productId, departmentId, role } of [...links].sort(byDepartmentId)) {
    let departments = byProduct.get(productId);
    if (!departments)
      byProduct.set(productId, (departments = { primaryDepartmentIds: [], secondaryDepartmentIds: [] }));
    departments[role === 'primary' ? 'primaryDepartmentIds' : 'secondaryDepartmentIds'].push(departmentId);
  }
  return byProduct;
}

const byDepartmentId = (a: CatalogProductDepartment, b: CatalogProductDepartment) =>
  compareText(a.departmentId, b.departmentId);
