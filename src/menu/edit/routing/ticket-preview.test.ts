import { expect, it } from 'vitest';
import { routeTicketItems } from '../../../printers/sheets/route-items';
import { departmentChanges, rolesOf, withRole, type DepartmentRoles } from './department-roles';
import { comandaPreview, comandaSummary, previewCompanions } from './ticket-preview';

const DEPARTMENTS = ['bar', 'cucina', 'griglia'].map((id) => ({ id, name: id.toUpperCase(), systemType: null }));
const ROUTING = {
  routes: [
    { printerId: 'p2', departmentId: 'cucina' },
    { printerId: 'p1', departmentId: 'cucina' },
    { printerId: 'gone', departmentId: 'bar' },
  ],
  printers: [
    { id: 'p1', name: 'Pass' },
    { id: 'p2', name: 'Banco' },
  ],
};
const PRODUCTS = [
  { id: 'zuppa', name: 'Zuppa' },
  { id: 'arrosto', name: 'Arrosto' },
  { id: 'pane', name: 'Pane' },
];
const COOKED_IN: Record<string, string[]> = { zuppa: ['cucina'], arrosto: ['cucina', 'griglia'] };

const preview = (roles: DepartmentRoles) => {
  const companions = previewCompanions({
    productId: 'pane',
    roles,
    departments: DEPARTMENTS,
    products: PRODUCTS,
    departmentsOf: (id) => ({ primaryDepartmentIds: COOKED_IN[id] ?? [], secondaryDepartmentIds: [] }),
  });
  const facts = { productName: 'Pane', roles, companions, departments: DEPARTMENTS, routing: ROUTING };
  return { companions: companions.map(({ name }) => name), sheets: comandaPreview(facts, routeTicketItems) };
};

it('shows a department that only looks on beside a dish that it cooks', () => {
  const { companions, sheets } = preview({ griglia: 'secondary', cucina: 'secondary' });
  // One dish keeps one department company.
  expect(companions).toEqual(['Arrosto']);
  expect(sheets).toEqual([
    {
      departmentId: 'cucina',
      departmentName: 'CUCINA',
      printerNames: ['Banco', 'Pass'],
      lines: [
        { name: 'Arrosto', quantity: 1, main: true },
        { name: 'Pane', quantity: 1, main: false },
      ],
    },
  ]);
});

it('prints nothing where no dish is cooked, and names no printer that is gone', () => {
  expect(preview({ bar: 'secondary' })).toEqual({ companions: [], sheets: [] });
  expect(preview({ bar: 'primary' }).sheets).toMatchObject([{ departmentName: 'BAR', printerNames: [] }]);
  expect(comandaSummary({ bar: 'primary' }, DEPARTMENTS, ROUTING).printers).toEqual([]);
});

it('tells the cloud only what changed about the departments', () => {
  const stored = rolesOf({ primaryDepartmentIds: ['cucina'], secondaryDepartmentIds: ['cucina', 'bar'] });
  expect(stored).toEqual({ cucina: 'primary', bar: 'secondary' });
  const away = withRole(stored, 'cucina', null);
  expect(departmentChanges([stored], withRole(away, 'cucina', 'primary'))).toEqual({ set: [], unset: [] });
  expect(departmentChanges([stored], withRole(withRole(away, 'griglia', 'primary'), 'bar', 'primary'))).toEqual({
    set: [
      { departmentId: 'bar', role: 'primary' },
      { departmentId: 'griglia', role: 'primary' },
    ],
    unset: ['cucina'],
  });
});
