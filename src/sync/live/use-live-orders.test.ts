import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { signedBy } from '../../../dev/cloud/ask-as';
import { startWorld, type World } from '../../../dev/world';
import { executeGraphql, graphqlExecutor, setGraphqlEndpoint } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosSetTableStatusDocument } from '../../api/operations/orders/floor';
import { CreateOrderDocument } from '../../api/operations/orders/orders';
import { readCatalogEntity } from '../../store/catalogue/catalogue-store';
import { syncFloorTables } from '../../store/catalogue/syncs/sync-floor-tables';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders } from '../../store/orders/work-order';
import { keepOrdersLive } from './use-live-orders';

const SOON = { timeout: 5000 };

let world: World;
let db: LocalDb;
let stop: () => void;
beforeEach(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  world = await startWorld();
  setGraphqlEndpoint(world.cloudUrl, { getIdToken: async () => signedBy('marta').authorization!.slice(7) });
  db = openTillDb(':memory:');
  await syncFloorTables(graphqlExecutor, db, 'porto');
  stop = listenWith(graphqlExecutor);
});
afterEach(async () => {
  stop();
  await world.stop();
});

const listenWith = (executor: GraphqlExecutor) =>
  keepOrdersLive(executor, db, { kick() {}, noteServerReached() {}, subscribe: () => () => {} }, 'porto');
const listeners = () => world.cloud.listeners('orderUpdated', 'porto') + world.cloud.listeners('tableUpdated', 'porto');
const open = (id: string) =>
  executeGraphql(CreateOrderDocument, { input: { id, locationId: 'porto', channel: 'dine_in', people: 0 } });
const openHere = () => readOpenOrders(db, 'porto').map(({ id }) => id);

it('shows what other tills do, and after a cut what they did meanwhile', { timeout: 30_000 }, async () => {
  const drawFloor = vi.fn();
  db.tables.follow((tables) => tables.has('catalog_entity') && drawFloor());
  await expect.poll(listeners, SOON).toBe(2);
  await open('first');
  await executeGraphql(PosSetTableStatusDocument, {
    input: { id: 'porto-tavolo-1', locationId: 'porto', status: 'inactive' },
  });
  await expect.poll(openHere, SOON).toEqual(['first']);
  await expect.poll(() => drawFloor.mock.calls.length, SOON).toBe(1);
  expect(readCatalogEntity(db, 'table', 'porto', 'porto-tavolo-1')).toBeNull();

  world.cutSubscriptions();
  await expect.poll(listeners, SOON).toBe(0);
  await open('second');
  await expect.poll(openHere, SOON).toEqual(['first', 'second']);

  stop();
  await expect.poll(listeners, SOON).toBe(0);
});

it('reads everything again when the line is lost while it reads', { timeout: 30_000 }, async () => {
  stop();
  const { promise: answer, reject: breakOff } = Promise.withResolvers<never>();
  const execute = vi.fn(executeGraphql).mockReturnValueOnce(answer);
  stop = listenWith({ execute: execute as typeof executeGraphql });
  for (const id of ['before', 'meanwhile']) {
    await expect.poll(listeners, SOON).toBe(2);
    world.cutSubscriptions();
    await expect.poll(listeners, SOON).toBe(0);
    await open(id);
  }
  await expect.poll(listeners, SOON).toBe(2);
  breakOff(new TypeError('Network request failed'));
  await expect.poll(openHere, SOON).toEqual(['before', 'meanwhile']);
});
