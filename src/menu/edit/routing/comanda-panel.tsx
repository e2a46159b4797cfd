import { useState } from 'react';
import type { SalesChannel } from '../../../api/schema-enums';
import type { PosChannel } from '../../../store/catalogue/kinds';
import { productDepartmentsFor } from '../../../store/catalogue/readers/departments';
import { readProducts } from '../../../store/catalogue/readers/products';
import type { CatalogDepartment } from '../../../store/catalogue/records';
import { useTill } from '../../../ui/navigation/till';
import { ComandaDialogBody } from './comanda-dialog-body';
import { withRole, type DepartmentRoles } from './department-roles';
import {
  comandaPreview,
  previewCompanions,
  printerNamesFor,
  type RouteItems,
  type TicketRouting,
} from './ticket-preview';

interface ComandaPanelProps {
  channel: SalesChannel;
  productId: string | null;
  productName: string;
  departments: readonly CatalogDepartment[];
  routing: TicketRouting;
  roles: DepartmentRoles;
  routeItems: RouteItems;
  onChange(roles: DepartmentRoles): void;
}

export function ComandaPanel({ channel, productId, onChange, routeItems, ...shown }: ComandaPanelProps) {
  const { productName, departments, routing, roles } = shown;
  const { db, locationId } = useTill();
  const [products] = useState(() => readProducts(db, locationId, channel as PosChannel));
  const companions = previewCompanions({
    productId,
    roles,
    departments,
    products,
    departmentsOf: (id) => productDepartmentsFor(db, locationId, id),
  });
  return (
    <ComandaDialogBody
      productName={productName}
      departments={departments}
      roles={roles}
      printersOf={(departmentId) => printerNamesFor([departmentId], routing)}
      sheets={comandaPreview({ productName, roles, companions, departments, routing }, routeItems)}
      companionNames={companions.map(({ name }) => name)}
      onRoleChange={(departmentId, role) => onChange(withRole(roles, departmentId, role))}
    />
  );
}
