import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createCloud, type Cloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import type { CloudState } from '../../../dev/cloud/state';
import { noteCloudLine, noteRightRefused } from '../../api/cloud-line';
import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { log } from '../../platform/log';
import { catalogSyncBusy } from '../../store/catalogue/catalogue-lock';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { readProducts } from '../../store/catalogue/readers/products';
import { writeAccountPermissions } from '../../store/identity/linked-accounts';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { asLocationId, asUserId } from '../../store/permissions/ids';
import { readSelectedTerminalId, writeSessionChoice } from '../../store/settings/session-choice';
import { readBusinessId, readKnownLocations, writeSessionIdentity } from '../../store/settings/session-identity';
import { setMakerReader } from '../outbox/queue/enqueue';
import { queued } from '../outbox/queue/outbox-fixture';
import { readCommand } from '../outbox/queue/outbox-queries';
import { syncEverything } from '../pull/manual-sync';
import { keepUpWithCloud, LISTS_EVERY_MS, REST_AFTER_MS } from './catch-up';

const HERE = 'boccadasse';
const TILL = 'boccadasse-cassa-1';
const engine = { kick() {}, noteServerReached() {} };

let cloud: Cloud;
let db: LocalDb;
let stop = () => {};

const till = () => {
  const fresh = newTillDb();
  writeSessionChoice(fresh, { locationId: HERE, terminalId: TILL, menuId: 'cena', mode: 'till' });
  return fresh;
};
const servicesOf = (twists = {}) => ({
  executor: executorAs(cloud, 'marta', twists),
  resumePrintJobs: async () => ({ ok: true }),
  renewRights: async () => false,
  hearsNews: true,
});
const copies = (of: LocalDb) =>
  of
    .all<{ kind: string; id: string; payload: string }>(
      'SELECT kind, id, payload FROM catalog_entity ORDER BY kind, id',
    )
    .map(({ kind, id, payload }) => `${kind} ${id} ${payload}`);

beforeEach(async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
  await loadAtRestKey(memoryKeyStore());
  cloud = createCloud(osteria());
  db = till();
  await syncEverything(db, engine, HERE, servicesOf());
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
});
afterEach(() => {
  stop();
  vi.useRealTimers();
});

const cutFor = async (whatHappens: () => void) => {
  noteCloudLine(false);
  whatHappens();
  noteCloudLine(true);
  await vi.advanceTimersByTimeAsync(1000);
};

/** What the office changes of the first record of each kind that this location has. */
const CHANGES: Partial<Record<keyof CloudState, object>> = {
  menus: { name: 'Altro' },
  categories: { name: 'Altro' },
  products: { name: 'Altro', prices: { till: { priceCents: 4321, vatRate: 1000 } } },
  modifierGroups: { name: 'Altro' },
  departments: { name: 'Altro' },
  registerLayouts: { layoutJson: '{"version":1}' },
  floors: { name: 'Altro' },
  tables: { name: 'Altro' },
  terminals: { name: 'Altro' },
  cardTerminals: { ip: '192.168.7.7' },
  printers: { address: '192.168.7.7' },
  fiscalPrinters: { ip: '192.168.7.7' },
  terminalRoutes: { copies: 7 },
  locationHubs: { fiscalHubTerminalId: 'cassa-bar' },
  locations: { name: 'Altro', receiptProvider: 'acube_smart_receipt' },
  customers: { firstName: 'Altro' },
  contacts: { firstName: 'Altro' },
  addresses: { street: 'Altro' },
  deliveryZones: { name: 'Altro' },
};

it('knows within seconds all that has changed while the line was down', async () => {
  stop = keepUpWithCloud(db, engine, HERE, servicesOf());
  const before = copies(db);
  const changed = Object.entries(CHANGES).flatMap(([kind, changes]) => {
    const records = cloud.state[kind as 'tables'];
    const isHere = ({ id, ...record }: object & { id: string }) =>
      before.some((copy) => copy.includes(id)) ||
      Object.values(record).some((value) => value === HERE || value === TILL);
    const known = [...records].find(isHere);
    return known ? [() => records.put({ ...known, ...changes })] : [];
  });
  expect(changed).toHaveLength(Object.keys(CHANGES).length);
  const { businesses, grants, products } = cloud.state;
  const business = businesses.get('levante')!;
  const grant = grants.get('marta-boccadasse')!;
  const cover = [...products].find(({ type }) => type === 'cover')!;
  const dish = [...products].find(({ id }) => before.some((copy) => copy.startsWith(`productDepartment ${id}:`)))!;
  const changeTheRest = () => {
    const vatRates = business.vatRates.map((rate) => ({ ...rate, label: 'Altro' }));
    businesses.put({ ...business, vatRates, emitter: { ...business.emitter!, legalCity: 'Altro' } });
    grants.put({ ...grant, permissions: grant.permissions.filter((key) => key !== 'order.discount') });
    products.put({ ...dish, departments: [] });
    products.put({ ...cover, prices: { dine_in: { priceCents: 999, vatRate: 10 } } });
  };
  await cutFor(() => {
    changed.forEach((change) => change());
    changeTheRest();
  });

  const newcomer = till();
  const reading = syncEverything(newcomer, engine, HERE, servicesOf());
  await vi.waitFor(() => expect(copies(newcomer)).not.toEqual([]));
  await vi.advanceTimersByTimeAsync(1000);
  await reading;
  await vi.waitFor(() => expect(copies(db)).toEqual(copies(newcomer)));
  const kindsOf = (all: string[]) => [...new Set(all.map((copy) => copy.split(' ')[0]))].toSorted();
  const now = copies(db);
  const differences = [
    ...now.filter((copy) => !before.includes(copy)),
    ...before.filter((copy) => !now.includes(copy)),
  ];
  expect(kindsOf(differences)).toEqual(kindsOf(before));
  expect(readKnownLocations(db)).toContainEqual(expect.objectContaining({ id: HERE, name: 'Altro' }));
});

it('reads long lists once while the line comes and goes, and asks again for what it got in part', async () => {
  const asked: string[] = [];
  let isTorn = true;
  const noting = (name: string) => (answer: object) => {
    asked.push(name);
    if (isTorn) throw new TypeError('Network request failed');
    return answer;
  };
  stop = keepUpWithCloud(db, engine, HERE, servicesOf({ PosCatalog: noting('menu'), PosCustomers: noting('guests') }));
  const nothing = () => {};
  await cutFor(nothing);
  await vi.waitFor(() => expect(asked).toContain('guests'));
  isTorn = false;
  await vi.advanceTimersByTimeAsync(REST_AFTER_MS);
  await vi.waitFor(() => expect(asked).toEqual(['menu', 'guests', 'menu', 'guests']));

  await cutFor(nothing);
  await vi.waitFor(() => expect(asked.slice(4)).toEqual(['menu']));
  await vi.advanceTimersByTimeAsync(LISTS_EVERY_MS);
  await cutFor(nothing);
  await vi.waitFor(() => expect(asked.slice(5)).toEqual(['menu', 'guests']));
});

it('leaves the till to the others when whoever is at work has gone to another business', async () => {
  writeSessionIdentity(db, { businessId: 'ponente', businesses: [], locations: [] });
  const renewRights = vi.fn(async () => false);
  stop = keepUpWithCloud(db, engine, HERE, { ...servicesOf(), renewRights });
  await cutFor(() => {});
  await vi.waitFor(() => expect(renewRights).toHaveBeenCalled());
  expect([readBusinessId(db), readSelectedTerminalId(db)]).toEqual(['ponente', TILL]);
  await vi.waitFor(() => expect(catalogSyncBusy()).toBe(false));
});

it('brings what the first download of a new till lacked', async () => {
  const newcomer = till();
  const busy = () => {
    throw new GraphqlRequestError('later', { serverAnswered: true, code: 'THROTTLED' });
  };
  const download = syncCatalog(executorAs(cloud, 'marta', { PosChannelMenu: busy }), newcomer, HERE);
  await vi.advanceTimersByTimeAsync(5000);
  await vi.waitFor(async () => expect(await download).toMatchObject({ status: 'applied' }));
  const forTakeaway = () => readProducts(newcomer, HERE, 'takeaway').length;
  expect(forTakeaway()).toBe(0);
  stop = keepUpWithCloud(newcomer, engine, HERE, servicesOf());
  await vi.waitFor(() => expect(forTakeaway()).toBeGreaterThan(0));
  // What is left of the reading would keep the next till from its catalogue.
  await vi.waitFor(() => expect(catalogSyncBusy()).toBe(false));
});

it('sends what waited for a right as soon as whoever is at work has it', async () => {
  const waiting = queued(db, 'order', { state: 'flagged', rule: 'permission_missing' });
  const kick = vi.fn();
  const renewRights = vi.fn(async () => false);
  stop = keepUpWithCloud(db, { ...engine, kick }, HERE, { ...servicesOf(), renewRights });
  noteRightRefused();
  await vi.waitFor(() => expect(renewRights).toHaveBeenCalledOnce());
  expect([readCommand(db, waiting)!.state, kick.mock.calls.length]).toEqual(['flagged', 0]);
  renewRights.mockResolvedValue(true);
  await vi.advanceTimersByTimeAsync(30_000);
  noteRightRefused();
  await vi.waitFor(() => expect(kick).toHaveBeenCalledOnce());
  expect(readCommand(db, waiting)!.state).toBe('pending');
});

it('sends in their own name what somebody may do again, whoever is at work', async () => {
  const [theirs, others] = ['luca', 'elisa'].map((maker) => {
    setMakerReader(() => maker);
    return queued(db, maker, { state: 'flagged', rule: 'permission_missing' });
  });
  setMakerReader(() => null);
  const kick = vi.fn();
  stop = keepUpWithCloud(db, { ...engine, kick }, HERE, servicesOf());
  writeAccountPermissions(db, asUserId('luca'), asLocationId(HERE), ['order.write', 'order.discount']);
  await vi.advanceTimersByTimeAsync(0);
  expect(kick).toHaveBeenCalledOnce();
  expect(readCommand(db, theirs!)).toMatchObject({ state: 'pending', madeByUserId: 'luca' });
  expect(readCommand(db, others!)!.state).toBe('flagged');
});

it('is not set off without end by one question that always fails among others, and reads long lists once', async () => {
  const asked: string[] = [];
  const noting = (name: string) => (answer: object) => {
    asked.push(name);
    return answer;
  };
  const { execute } = executorAs(cloud, 'marta', {
    PosCatalog: noting('menu'),
    PosCustomers: noting('guests'),
    PosTerminalRouting() {
      throw new GraphqlRequestError('HTTP 504', { httpStatus: 504 });
    },
  });
  const executor: GraphqlExecutor = {
    async execute(...call) {
      const answer = execute(...call);
      await answer.then(
        () => noteCloudLine(true),
        () => noteCloudLine(false),
      );
      return answer;
    },
  };
  stop = keepUpWithCloud(db, engine, HERE, { ...servicesOf(), executor });
  await cutFor(() => {});
  for (let second = 0; second < 300; second += 1) {
    await vi.advanceTimersByTimeAsync(1000);
    await new Promise(setImmediate);
  }
  expect(asked.filter((name) => name === 'guests')).toHaveLength(1);
  expect(asked.length).toBeLessThan(12);
  await vi.waitFor(() => expect(catalogSyncBusy()).toBe(false));
});
