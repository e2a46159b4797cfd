import type { PermissionKey } from '../../domain/permission-keys';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogModifierOption, CatalogProduct } from '../../store/catalogue/records';
import { openTillDb } from '../../store/db/open-till';
import { readItems } from '../../store/orders/work-order-item';
import { writeSessionChoice } from '../../store/settings/session-choice';
import type { SyncStatus } from '../../sync/engine/sync-status';
import { RegisterPage } from './register-page';

const product = (id: string, facts: Partial<CatalogProduct> = {}): CatalogProduct => ({
  id,
  name: id,
  internalName: null,
  slug: id,
  plu: null,
  type: 'standard',
  priceCents: 800,
  vatRatePercent: 10,
  askPrice: null,
  askName: false,
  color: null,
  placements: [],
  modifierGroups: [],
  ...facts,
});

export const option = (id: string, priceCents = 100): CatalogModifierOption => ({
  id: `with ${id}`,
  productId: id,
  name: id,
  priceCents,
  vatRatePercent: 10,
  role: null,
});

const group = { id: 'extra', name: 'Aggiunte', kind: 'standard', maxSelect: null, pricingMode: 'add' } as const;

export const PRODUCTS = [
  product('pizza'),
  product('gone', { priceCents: null, vatRatePercent: null }),
  product('fish', { priceCents: null, vatRatePercent: null, askPrice: { vatRatePercent: 10 } }),
  product('steak', { modifierGroups: [{ ...group, minSelect: 1, options: [option('rare'), option('egg')] }] }),
];

export const PERMISSIONS: PermissionKey[] = ['order.write', 'payment.write', 'order.priceChange'];

/** A register at the counter of a small restaurant, in front of somebody who may do everything there. */
export function openRegister(orderId: string | null = null, db = openTillDb(':memory:')) {
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu' });
  const rows = PRODUCTS.map((payload) => ({ id: payload.id, payload }));
  replaceCatalog(db, 'product', 'trattoria', rows, '');
  const permissions = PERMISSIONS.map((key) => ({ id: key, payload: { key } }));
  replaceCatalog(db, 'permission', 'trattoria', permissions, '');

  const happened: string[] = [];
  const engine = { kick: () => {}, status: () => ({ online: true }) as SyncStatus };
  const page = new RegisterPage(db, engine, orderId, {
    leave: (target) => happened.push(`to ${target}`),
    show: (shownId) => happened.push(shownId ?? 'next order'),
    tellDisplay: (_registerId, event) => happened.push(event.type),
  });
  return {
    db,
    page,
    happened,
    /** What the order in front holds, as "2 pizza 800". */
    lines: () =>
      readItems(db, page.orderId)
        .filter(({ status }) => status !== 'deleted')
        .map((line) => `${line.quantity} ${line.name} ${line.unitPriceCents}`),
  };
}
