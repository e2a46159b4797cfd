import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createCloud, type Cloud } from '../../../../dev/cloud/cloud';
import { osteria } from '../../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { log } from '../../../platform/log';
import { openTillDb } from '../../db/open-till';
import type { LocalDb } from '../../local-db';
import { saveSession } from '../../session/till-session';
import { SETTING_KEYS } from '../../settings/setting-keys';
import { readSetting } from '../../settings/settings';
import { readCatalog, readCatalogEntity } from '../catalogue-store';
import { readTables } from '../readers/places';
import { readTerminalRoutes } from '../readers/printers';
import { refreshCustomersIfStale, syncCustomers } from './sync-customers';
import { syncFloorTables } from './sync-floor-tables';
import { syncAddresses, syncContacts, syncDeliveryZones } from './sync-lists';
import { syncTerminalRouting } from './sync-terminal-routing';

const NOON = Date.parse('2026-03-01T12:00:00.000Z');
const clock = () => NOON;

let db: LocalDb;
let cloud: Cloud;
beforeEach(() => {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
  db = openTillDb(':memory:');
  cloud = createCloud(osteria());
});

const marta = (twists = {}) => executorAs(cloud, 'marta', twists);

describe.each([
  { sync: syncCustomers, operation: 'PosCustomers', field: 'customers', kept: 'anagrafiche locali conservate' },
  { sync: syncContacts, operation: 'LocationContacts', field: 'locationContacts', kept: 'recapiti locali conservati' },
  {
    sync: syncAddresses,
    operation: 'LocationAddresses',
    field: 'locationAddresses',
    kept: 'indirizzi locali conservati',
  },
  { sync: syncDeliveryZones, operation: 'DeliveryZones', field: 'deliveryZones', kept: 'zone locali conservate' },
])('an empty answer to $operation', ({ sync, operation, field, kept }) => {
  it('is believed by a till without any, and by no other', async () => {
    const empty = marta({ [operation]: () => ({ [field]: [] }) });
    expect(await sync(empty, db, 'porto')).toMatchObject({ status: 'applied', summary: expect.stringMatching(/^0 /) });
    await sync(marta(), db, 'porto');
    const before = db.all('SELECT * FROM catalog_entity');
    expect(before).not.toEqual([]);
    expect(await sync(empty, db, 'porto')).toEqual({ status: 'refused' });
    expect(db.all('SELECT * FROM catalog_entity')).toEqual(before);
    expect(log.warn).toHaveBeenCalledWith(expect.any(String), `${before.length} ${kept}`);
  });
});

describe("the till's own copies", () => {
  const BEFORE = '2026-03-01T11:00:00.000Z';
  const copy = (table: string, id: string, syncedAt: string | null = BEFORE, refusedRule: string | null = null) =>
    db.run(
      `INSERT INTO ${table} (id, location_id, origin, fields, created_at, updated_at, synced_at, refused_rule
          ${table === 'local_customer' ? '' : ', customer_id'})
        VALUES (?, 'porto', 'device', '{}', '', '', ?, ? ${table === 'local_customer' ? '' : `, 'somebody'`})`,
      [id, syncedAt, refusedRule],
    );
  const command = (state: string, variables: object) =>
    db.run(
      `INSERT INTO outbox_command (id, kind, variables, occurred_at, state, updated_at)
        VALUES (?, 'any', ?, '', ?, '')`,
      [state, JSON.stringify(variables), state],
    );

  it.each([
    {
      table: 'local_customer',
      sync: (executor: ReturnType<typeof marta>) => syncCustomers(executor, db, 'porto', clock),
    },
    { table: 'local_contact', sync: (executor: ReturnType<typeof marta>) => syncContacts(executor, db, 'porto') },
    { table: 'local_address', sync: (executor: ReturnType<typeof marta>) => syncAddresses(executor, db, 'porto') },
  ])(
    'in $table go when the office has deleted the record, unless something still needs them',
    async ({ table, sync }) => {
      copy(table, 'deleted');
      copy(table, 'sent');
      copy(table, 'unsent', null);
      copy(table, 'confirmed meanwhile', '2999-01-01T00:00:00.000Z');
      copy(table, 'refused', BEFORE, 'customer_id_taken');
      copy(table, 'ordering');
      command('done', { id: 'sent' });
      command('parked', { order: { of: 'ordering' } });
      await sync(marta());
      expect(db.all(`SELECT id FROM ${table} ORDER BY id`).map(({ id }) => id)).toEqual([
        'confirmed meanwhile',
        'ordering',
        'refused',
        'unsent',
      ]);
    },
  );

  it('go once the list has the record', async () => {
    copy('local_address', 'indirizzo-1');
    await syncAddresses(marta(), db, 'porto');
    expect(db.all('SELECT id FROM local_address')).toEqual([]);
  });
});

it.each([
  { sync: syncCustomers, operation: 'PosCustomers', kind: 'customer', edit: { note: 'edited' } },
  { sync: syncAddresses, operation: 'LocationAddresses', kind: 'address', edit: { label: 'edited' } },
] as const)('keeps an edit of a $kind that the cloud took while the list was on its way', async (of) => {
  await of.sync(marta(), db, 'porto');
  const { id } = readCatalog(db, of.kind, 'porto')[0]!;
  const acceptEdit = () =>
    void db.run(
      `INSERT INTO outbox_command (id, kind, variables, occurred_at, state, updated_at) VALUES ('edit', ?, ?, '', 'done', ?)`,
      [
        of.kind === 'customer' ? 'updateCustomer' : 'updateAddress',
        JSON.stringify({ id, locationId: 'porto', ...of.edit }),
        new Date().toISOString(),
      ],
    );
  await of.sync(marta({ [of.operation]: acceptEdit }), db, 'porto');
  expect(readCatalogEntity(db, of.kind, 'porto', id)).toMatchObject(of.edit);
});

it('asks for the customers again after ten minutes, or when the clock was set back', async () => {
  const after = (seconds: number) => refreshCustomersIfStale(marta(), db, 'porto', () => NOON + seconds * 1000);
  expect(await after(0)).toEqual({ status: 'applied', summary: expect.stringMatching(/^\d+ clienti$/) });
  expect(await after(599)).toEqual({ status: 'fresh' });
  expect(await after(600)).toEqual({ status: 'applied', summary: expect.stringMatching(/^\d+ clienti, invariati$/) });
  expect(await after(0)).toMatchObject({ status: 'applied' });
});

describe('the floor', () => {
  it('comes without split parents when they cannot be read', async () => {
    await syncFloorTables(marta(), db, 'porto');
    expect(readTables(db, 'porto')[0]).toHaveProperty('splitParent', null);
    const fails = () => {
      throw new Error('no');
    };
    expect(await syncFloorTables(marta({ PosTableSplitParents: fails }), db, 'porto')).toMatchObject({
      status: 'applied',
    });
    expect(readTables(db, 'porto')[0]).not.toHaveProperty('splitParent');
  });

  it('is never believed to have no tables', async () => {
    const nothing = { floorsWithTables: [], unassignedTables: [] };
    expect(await syncFloorTables(marta({ PosFloorTables: () => nothing }), db, 'porto')).toEqual({ status: 'refused' });
  });
});

const workAs = (terminalId: string) => saveSession(db, { locationId: 'porto', terminalId, menuId: 'm' });

it('tells a till without routes from one that the server does not know', async () => {
  workAs('t');
  const sync = (terminalRouting: unknown) =>
    syncTerminalRouting(marta({ PosTerminalRouting: () => ({ terminalRouting }) }), db, 'porto', 't');
  const route = { terminalId: 't', printerId: 'p', departmentId: 'd', copies: 1 };
  expect(await sync({ terminalId: 't', routes: [route] })).toEqual({ status: 'applied', summary: '1 instradamenti' });
  expect(await sync(null)).toEqual({ status: 'refused' });
  expect(readTerminalRoutes(db, 'porto')).toEqual([route]);
  expect(await sync({ terminalId: 't', routes: [] })).toMatchObject({ status: 'applied' });
  expect(readTerminalRoutes(db, 'porto')).toEqual([]);
  expect(readSetting(db, SETTING_KEYS.routingSyncedAt)).not.toBeNull();
});

it('takes no routes for a till that the device no longer is', async () => {
  const answerLate = () => {
    workAs('now');
    return { terminalRouting: { terminalId: 'before', routes: [] } };
  };
  workAs('before');
  const late = syncTerminalRouting(marta({ PosTerminalRouting: answerLate }), db, 'porto', 'before');
  expect(await late).toEqual({ status: 'refused' });
  expect(readSetting(db, SETTING_KEYS.routingSyncedAt)).toBeNull();
});
