import type { PermissionKey } from '../../../src/domain/permission-keys';
import { catalogKindFor, POS_CHANNELS } from '../../../src/store/catalogue/kinds';
import { openTillDb } from '../../../src/store/db/open-till';
import type { LocalDb } from '../../../src/store/local-db';
import { upsertOrder } from '../../../src/store/orders/work-order';
import { writeOperatorName } from '../../../src/store/settings/operator';
import { writeSessionChoice } from '../../../src/store/settings/session-choice';
import { writeSessionIdentity } from '../../../src/store/settings/session-identity';

export const HERE = 'porto';
const MAY: readonly PermissionKey[] = [
  'order.read',
  'order.write',
  'customer.read',
  'fiscalDocument.read',
  'fiscalDay.close',
  'hub.control',
  'loyalty.till',
  'device.read',
];

/** A till with a name, a menu and somebody who may do nearly everything. */
export function openDemoTill(): LocalDb {
  const db = openTillDb(':memory:');
  writeSessionIdentity(db, {
    businessId: 'levante',
    businesses: [{ id: 'levante', name: 'Levante S.r.l.' }],
    locations: [{ id: HERE, name: 'Osteria del Porto Antico' }],
  });
  writeSessionChoice(db, { locationId: HERE, terminalId: 'cassa', menuId: 'sera' });
  writeOperatorName(db, 'Marta Parodi');
  store(db, 'terminal', { id: 'cassa', name: 'Cassa 1' });
  for (const permission of MAY) allow(db, permission);
  for (const channel of POS_CHANNELS) {
    store(db, catalogKindFor('menu', channel), { id: 'sera', name: 'Cena', position: 1 });
  }
  return db;
}

function store(db: LocalDb, kind: string, entity: { id: string; name?: string; position?: number; key?: string }) {
  db.run(`INSERT OR REPLACE INTO catalog_entity VALUES (?, ?, ?, ?, '')`, [
    kind,
    entity.id,
    HERE,
    JSON.stringify(entity),
  ]);
}

export const allow = (db: LocalDb, permission: PermissionKey) =>
  store(db, 'permission', { id: permission, key: permission });

export function addCounterOrder(db: LocalDb, id: string, createdAt: string): void {
  upsertOrder(db, {
    id,
    createdAt,
    locationId: HERE,
    tableId: null,
    channel: 'dine_in',
    people: 1,
    status: 'open',
    displayNumber: null,
    note: null,
    paidCents: null,
    serverUpdatedAt: null,
    localUpdatedAt: createdAt,
  });
}
