import { once } from 'node:events';
import { connect } from 'node:net';
import { createClient, type Client } from 'graphql-ws';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { AuthClient } from '../src/accounts/session/auth-client';
import { MemoryTokenStorage } from '../src/accounts/session/token-storage';
import { userPool } from '../src/accounts/session/user-pool';
import { executeGraphql, setGraphqlEndpoint } from '../src/api/execute-graphql';
import { graphql } from '../src/api/graphql-executor';
import { operationText } from '../src/api/operation-text';
import { PosCatalogDocument, PosMenuMetaDocument } from '../src/api/operations/menu/catalogue';
import { PosSetTableStatusDocument, TableUpdatedDocument } from '../src/api/operations/orders/floor';
import { LocationsDocument, MyBusinessesDocument } from '../src/api/operations/tills/identity';
import { CreateOrderDocument, OrderUpdatedDocument } from '../src/api/operations/orders/orders';
import { subscribeGraphql } from '../src/api/subscribe-graphql';
import { CLIENT_ID } from './cloud/addresses';
import { startWorld, type World } from './world';

const UploadUrlDocument = graphql<
  { getUploadUrl: { url: string; fields: { name: string; value: string }[]; key: string } },
  { size: number }
>(`
  mutation PosFieldUploadUrl($size: Int!) {
    getUploadUrl(businessId: "levante", contentType: "image/jpeg", size: $size, type: CHECKLIST_PHOTO) {
      url
      fields {
        name
        value
      }
      key
    }
  }
`);

let world: World;
let session: AuthClient;

/** The till's own sign-in and transport, against the cloud on its port. */
beforeEach(async () => {
  world = await startWorld({ page: 'public' });
  session = new AuthClient({
    pool: userPool(world.signInUrl, 5000),
    clientId: CLIENT_ID,
    storage: new MemoryTokenStorage(),
    refreshMode: 'rotating',
    onSessionRejected: () => {},
  });
  setGraphqlEndpoint(world.cloudUrl, session);
  const [manager] = world.accounts;
  await session.signIn(manager!.email, manager!.password);
});
afterEach(() => world.stop());

const closeTable = (headers?: Record<string, string>, timeoutMs = 5000) =>
  executeGraphql(
    PosSetTableStatusDocument,
    { input: { id: 'porto-tavolo-1', locationId: 'porto', status: 'inactive' } },
    { headers, timeoutMs },
  );
const tableStatus = () => world.cloud.state.tables.get('porto-tavolo-1')!.status;

it('signs a till in, and gives it its business and the whole catalogue', async () => {
  const [business] = (await executeGraphql(MyBusinessesDocument)).myBusinesses;
  const { locations } = await executeGraphql(LocationsDocument, { businessId: business!.id });
  const locationId = locations[0]!.id;
  const catalogue = await executeGraphql(PosCatalogDocument, {
    locationId,
    businessId: business!.id,
    channel: 'dine_in',
  });
  const sold = catalogue.menu.menus[0]!.categories.flatMap(({ products, subCategories }) => [
    ...products,
    ...subCategories.flatMap((category) => category.products),
  ]);
  expect(sold.length).toBeGreaterThan(140);
  expect(catalogue.menu.cover).toMatchObject({ name: 'Coperto', price: { priceCents: 250 } });
  expect(catalogue.floorsWithTables.map(({ tables }) => tables.length)).toEqual([12, 11, 6]);
  const meta = await executeGraphql(PosMenuMetaDocument, { locationId });
  const courses = meta.products.filter(({ type }) => type === 'course_marker').map(({ id }) => id);
  expect(meta.menuProducts.slice(0, 4).map(({ productId }) => productId)).toEqual(courses);
});

it('tells a till of a changed order, also after its line broke', async () => {
  const totals: number[] = [];
  const stop = subscribeGraphql(
    OrderUpdatedDocument,
    { locationId: 'porto' },
    { onNext: ({ orderUpdated }) => totals.push(orderUpdated.totalCents) },
  );
  const isListening = () => world.cloud.listeners('orderUpdated', 'porto') > 0;
  const seat = (id: string, people: number) =>
    executeGraphql(CreateOrderDocument, { input: { id, locationId: 'porto', channel: 'dine_in', people } });
  await expect.poll(isListening).toBe(true);
  await seat('before', 2);
  await expect.poll(() => totals).toEqual([500]);

  world.cutSubscriptions();
  await expect.poll(isListening).toBe(false);
  await expect.poll(isListening).toBe(true);
  await seat('after', 4);
  await expect.poll(() => totals).toEqual([500, 1000]);
  stop();
});

it('lets nobody listen without a session', async () => {
  const client: Client = createClient({
    url: world.cloudUrl.replace(/^http/, 'ws'),
    webSocketImpl: WebSocket,
    retryAttempts: 0,
  });
  const changes = client.iterate({ query: operationText(TableUpdatedDocument), variables: { locationId: 'porto' } });
  await expect(changes.next()).rejects.toMatchObject({ code: 4403 });
});

it('has done the work when only the answer got lost', async () => {
  const headers = { 'x-command-id': 'c1' };
  world.faults.next({ kind: 'lost' }, 'PosSetTableStatus');
  await expect(closeTable(headers)).rejects.toThrow();
  expect(tableStatus()).toBe('inactive');
  expect(await closeTable(headers)).toEqual({ setTableStatus: { id: 'porto-tavolo-1', status: 'inactive' } });
});

it.each([
  { fault: { kind: 'cut' }, failure: { name: 'TypeError' }, status: 'active' },
  { fault: { kind: 'status', status: 503 }, failure: { httpStatus: 503, serverAnswered: false }, status: 'active' },
  { fault: { kind: 'refused', code: 'THROTTLED' }, failure: { code: 'THROTTLED' }, status: 'active' },
  { fault: { kind: 'stalled' }, failure: { timedOut: true }, status: 'inactive' },
  { fault: { kind: 'late', ms: 2000 }, failure: { timedOut: true }, status: 'inactive' },
] as const)('$fault.kind: the till sees $failure and the table is $status', async ({ fault, failure, status }) => {
  world.faults.next(fault);
  await expect(closeTable(undefined, 300)).rejects.toMatchObject(failure);
  expect(tableStatus()).toBe(status);
  await closeTable();
});

it('says what time it is, even when it is wrong', async () => {
  world.faults.clockOffMs = 86_400_000;
  const { headers } = await fetch(`${world.url}/cloud/assets/pos/app-update-config.json`);
  expect(headers.get('access-control-expose-headers')).toBe('date');
  expect(Date.parse(headers.get('date')!) - Date.now()).toBeGreaterThan(86_000_000);
});

it('takes a file that was announced, and only once', async () => {
  const { getUploadUrl } = await executeGraphql(UploadUrlDocument, { size: 5 });
  const send = (text: string) => {
    const form = new FormData();
    for (const { name, value } of getUploadUrl.fields) form.append(name, value);
    form.append('file', new Blob([text]), 'foto.jpg');
    return fetch(getUploadUrl.url, { method: 'POST', body: form }).then(({ status }) => status);
  };
  expect([await send('too long'), await send('photo'), await send('other')]).toEqual([400, 204, 403]);
  const file = await fetch(`${world.url}/cloud/assets/${getUploadUrl.key}`);
  expect([file.headers.get('content-type'), await file.text()]).toEqual(['image/jpeg', 'photo']);
  // No script in it may act as the till's own page.
  expect(file.headers.get('content-security-policy')).toBe('sandbox');
});

it('stands whatever other sites in the browser ask for', async () => {
  for (const path of ['/%', '//']) expect((await fetch(world.url + path)).status).toBe(400);

  const line = connect(Number(new URL(world.url).port), '127.0.0.1');
  const request = ['GET /devices/door HTTP/1.1', 'Host: till', 'Connection: Upgrade', 'Upgrade: websocket', '', ''];
  line.write(request.join('\r\n'));
  await once(line, 'data');
  line.resetAndDestroy();
  expect((await fetch(world.url + '/%')).status).toBe(400);
});
