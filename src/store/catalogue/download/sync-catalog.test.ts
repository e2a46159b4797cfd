import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createCloud, type Cloud } from '../../../../dev/cloud/cloud';
import { osteria } from '../../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../../dev/cloud/executor-as';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import type { CatalogAnswer } from '../../../api/operations/menu/catalogue';
import { loadAtRestKey } from '../../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../../platform/key-store/index.node';
import { log } from '../../../platform/log';
import { openTillDb } from '../../db/open-till';
import type { LinkedAccounts } from '../../identity/linked-accounts';
import type { LocalDb } from '../../local-db';
import { readAccountPermissions } from '../../permissions/account-permissions';
import { hasPermission } from '../../permissions/active-permissions';
import { asLocationId, asUserId } from '../../permissions/ids';
import { withCatalogLock } from '../catalogue-lock';
import { readCourseMarkers } from '../readers/menus';
import { readTables } from '../readers/places';
import { readFiscalPrinters } from '../readers/printers';
import { readProducts } from '../readers/products';
import { syncFloorTables } from '../syncs/sync-floor-tables';
import { syncCatalog } from './sync-catalog';

const PORTO = asLocationId('porto');
const fails = () => {
  throw new TypeError('Network request failed');
};

let db: LocalDb;
let cloud: Cloud;
beforeEach(async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  await loadAtRestKey(memoryKeyStore());
  db = openTillDb(':memory:');
  cloud = createCloud(osteria());
});

const sync = (twists = {}, options = {}) => syncCatalog(executorAs(cloud, 'marta', twists), db, PORTO, options);
const productIn = (channel?: 'takeaway') => readProducts(db, PORTO, channel).find(({ id }) => id === 'barbera-d-asti')!;

describe('the catalogue download', () => {
  it('brings what the till sells from, and then only what changed', async () => {
    expect(await sync()).toEqual({ status: 'applied', summary: '147 prodotti, 30 tavoli, 2 menu, 1 RT' });
    db.run(`UPDATE catalog_entity SET synced_at = 'before'`);
    cloud.state.products.put({ ...cloud.state.products.get('barbera-d-asti')!, name: 'Barbera' });
    await sync();
    expect(productIn().name).toBe('Barbera');
    expect(db.all(`SELECT kind, id FROM catalog_entity WHERE synced_at <> 'before' ORDER BY kind`)).toEqual(
      ['product', 'product@delivery', 'product@takeaway'].map((kind) => ({ kind, id: 'barbera-d-asti' })),
    );
  });

  it('keeps the parts whose own query fails', async () => {
    cloud.state.products.put({ ...cloud.state.products.get('barbera-d-asti')!, internalName: 'BARB' });
    await sync();
    const markers = readCourseMarkers(db, PORTO);
    expect(markers).not.toEqual([]);
    cloud.state.products.put({ ...cloud.state.products.get('barbera-d-asti')!, name: 'Barbera', internalName: 'B' });

    const takeawayFails = ({ menu }: { menu: { channel: string } }) => (menu.channel === 'takeaway' ? fails() : null);
    expect(await sync({ PosMenuMeta: fails, PosChannelMenu: takeawayFails })).toMatchObject({ status: 'applied' });
    expect(productIn()).toMatchObject({ name: 'Barbera', internalName: 'BARB' });
    expect(productIn('takeaway').name).toBe('Barbera d’Asti');
    expect(readCourseMarkers(db, PORTO)).toEqual(markers);
    expect(log.warn).toHaveBeenCalledWith('catalogo: listino takeaway non aggiornato', expect.any(Error));
  });

  it.each([
    {
      what: 'a catalogue without anything to sell',
      PosCatalog: ({ menu, ...rest }: CatalogAnswer) => ({
        ...rest,
        menu: { ...menu, menus: [] },
        departments: [],
        orderVatRates: [],
        floorsWithTables: [],
        unassignedTables: [],
      }),
      result: { status: 'refused' },
    },
    {
      what: 'no answer',
      PosCatalog: fails,
      result: { status: 'failed', message: 'nessuna rete: il server non è raggiungibile' },
    },
    {
      what: 'no answer on Android',
      PosCatalog: () => {
        throw new Error('fetch failed: Unable to resolve host "api.example": No address associated with hostname');
      },
      result: { status: 'failed', message: 'nessuna rete: il server non è raggiungibile' },
    },
    {
      what: 'a server’s error',
      PosCatalog: () => {
        throw new GraphqlRequestError('HTTP 500', { httpStatus: 500 });
      },
      result: { status: 'failed', message: 'il server ha risposto con un errore: riprova tra poco' },
    },
  ])('leaves the till as it is after $what', async ({ PosCatalog, result }) => {
    await sync();
    const before = db.all('SELECT * FROM catalog_entity');
    expect(await sync({ PosCatalog })).toEqual(result);
    expect(db.all('SELECT * FROM catalog_entity')).toEqual(before);
  });

  it('gives whoever took over the till their own rights, not those of the one who asked', async () => {
    const [marta, luca] = [asUserId('marta'), asUserId('luca')];
    let active = marta;
    const linkedAccounts: LinkedAccounts = { activeUserId: () => active, all: () => [], onProfile: () => {} };
    const executor = executorAs(cloud, 'marta', { PosCatalog: () => void (active = luca) });
    await syncCatalog({ ...executor, linkedAccounts }, db, PORTO);
    expect(hasPermission(db, PORTO, 'menu.quickEdit')).toBe(false);
    expect(readAccountPermissions(db, PORTO, marta)).toContain('menu.quickEdit');
    expect(readAccountPermissions(db, PORTO, luca)).toBeNull();
  });

  it('gives nobody at one location what they may do at another', async () => {
    const { grants } = cloud.state;
    const atPorto = grants.get('luca-porto')!;
    grants.put({ ...atPorto, id: 'luca-boccadasse', locationId: 'boccadasse', permissions: ['menu.quickEdit'] });
    expect(await syncCatalog(executorAs(cloud, 'luca'), db, PORTO)).toMatchObject({ status: 'applied' });
    expect(hasPermission(db, PORTO, 'order.write')).toBe(true);
    expect(hasPermission(db, PORTO, 'menu.quickEdit')).toBe(false);
  });

  it('leaves the tables alone when they were read anew while it was on its way', async () => {
    const renameTable = () => {
      cloud.state.tables.put({ ...cloud.state.tables.get('porto-tavolo-1')!, name: 'Terrazza' });
      void syncFloorTables(executorAs(cloud, 'marta'), db, PORTO);
    };
    await sync({ PosCatalog: renameTable });
    expect(readTables(db, PORTO).find(({ id }) => id === 'porto-tavolo-1')!.name).toBe('Terrazza');
    await sync();
    expect(readTables(db, PORTO)).toHaveLength(30);
  });

  it('asked only for news, neither waits nor writes without any', async () => {
    const onlyIfChanged = { onlyIfChanged: true };
    await sync({ PosEmitterHeader: fails });
    expect(await sync({}, onlyIfChanged)).toMatchObject({ status: 'applied' });
    const listener = vi.fn();
    const stop = db.tables.follow((tables) => tables.has('catalog_entity') && listener());
    expect(await sync({}, onlyIfChanged)).toEqual({ status: 'unchanged' });
    expect(listener).not.toHaveBeenCalled();
    stop();
    const [, news] = await Promise.all([withCatalogLock(async () => {}), sync({}, onlyIfChanged)]);
    expect(news).toEqual({ status: 'busy' });
  });

  it("keeps the printers' passwords unreadable in the file, and the same ones unwritten", async () => {
    const httpXmlOptions = '{"username":"rt","password":"s3cret"}';
    const withPassword = {
      PosCatalog: (answer: CatalogAnswer) => void (answer.fiscalPrinters[0]!.httpXmlOptions = httpXmlOptions),
    };
    await sync(withPassword);
    const stored = () => db.all(`SELECT payload FROM catalog_entity WHERE kind = 'fiscalPrinter'`);
    const first = stored();
    expect(JSON.stringify(first)).not.toContain('s3cret');
    expect(readFiscalPrinters(db, PORTO)[0]!.httpXmlOptions).toBe(httpXmlOptions);
    await sync(withPassword);
    expect(stored()).toEqual(first);
  });
});
