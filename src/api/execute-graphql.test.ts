import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { openTillDb } from '../store/db/open-till';
import { attachServerContactRecorder, readServerContact } from '../store/server-clock';
import { executeGraphql, graphql, setGraphqlEndpoint } from './execute-graphql';
import { GraphqlRequestError } from './graphql-executor';
import { setRequestDeviceId, setRequestTerminalId } from './request-identity';

const ORDER = graphql('fragment Order on Order { id # the server never reads this\n }');
const TWO_ORDERS = graphql('query Two($id: ID!) { a: order(id: $id) { ...Order } b: order(id: $id) { ...Order } }', [
  ORDER,
  ORDER,
]);

let answer: (response: ServerResponse) => void;
let received: { headers: IncomingMessage['headers']; body: string }[];

const server = createServer(async (request, response) => {
  let body = '';
  for await (const chunk of request) body += String(chunk);
  received.push({ headers: request.headers, body });
  answer(response);
});

beforeAll(async () => {
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const { port } = server.address() as AddressInfo;
  setGraphqlEndpoint(`http://127.0.0.1:${port}/graphql`, { getIdToken: async () => 'active-token' });
});

afterAll(() => {
  server.closeAllConnections();
  server.close();
});

beforeEach(() => {
  received = [];
  answer = (response) => response.end('{"data":{}}');
  setRequestTerminalId(null);
  setRequestDeviceId(null);
});

const failureOf = (call: Promise<unknown>) =>
  call.then(
    () => expect.unreachable('the call went through'),
    (error: unknown) => error,
  );

it('sends the operation with each fragment once, and lets no caller speak as somebody else', async () => {
  setRequestTerminalId('till-1');
  await executeGraphql(
    TWO_ORDERS,
    { id: 'o1' },
    {
      headers: { authorization: 'Bearer stolen', 'x-terminal-id': 'other', 'x-location-id': 'loc-1' },
    },
  );
  const { headers, body } = received[0]!;
  expect(headers).toMatchObject({
    'content-type': 'application/json',
    authorization: 'Bearer active-token',
    'x-client': 'pos',
    'x-client-version': 'unknown',
    'x-terminal-id': 'till-1',
    'x-till-permissions': '1',
    'x-location-id': 'loc-1',
  });
  const { query, variables } = JSON.parse(body);
  expect(query.match(/fragment Order on Order/g)).toHaveLength(1);
  expect(query).not.toContain('#');
  expect(variables).toEqual({ id: 'o1' });
});

it.each([
  { till: null, handheld: true, device: 'dev', sent: undefined },
  { till: 'till-1', handheld: true, device: null, sent: undefined },
  { till: 'till-1', handheld: true, device: 'dev', sent: 'till-1:dev' },
  { till: 'till-1', handheld: false, device: 'dev', sent: 'till-1' },
])('names the device as $sent for till $till, handheld $handheld, device $device', async (identity) => {
  setRequestTerminalId(identity.till, identity.handheld);
  setRequestDeviceId(identity.device);
  await executeGraphql(TWO_ORDERS, {}, { tillPermissions: false, auth: { getIdToken: async () => 'linked-token' } });
  expect(received[0]!.headers['x-terminal-id']).toBe(identity.sent);
  expect(received[0]!.headers['x-till-permissions']).toBeUndefined();
  expect(received[0]!.headers.authorization).toBe('Bearer linked-token');
});

it('has a change made once, however often the line brings it to the cloud', async () => {
  const idOf = async (document: typeof TWO_ORDERS, headers = {}) => {
    await executeGraphql(document, {}, { headers });
    return received.at(-1)!.headers['x-command-id'];
  };
  const change = graphql('mutation Close($id: ID!) { closeOrder(id: $id) { id } }');
  expect(await idOf(change)).toMatch(/^[\da-f-]{36}$/);
  expect(await idOf(change)).not.toBe(await idOf(change));
  expect(await idOf(change, { 'x-command-id': 'c1' })).toBe('c1');
  expect(await idOf(TWO_ORDERS)).toBeUndefined();
});

it('sends nothing without a token', async () => {
  const failure = await failureOf(executeGraphql(TWO_ORDERS, {}, { auth: { getIdToken: async () => null } }));
  expect(failure).toMatchObject({ message: 'Not authenticated', serverAnswered: false, timedOut: false });
  expect(received).toEqual([]);
});

it.each([
  { status: 401, serverAnswered: true },
  { status: 404, serverAnswered: true },
  { status: 408, serverAnswered: false },
  { status: 429, serverAnswered: false },
  { status: 503, serverAnswered: false },
])('takes HTTP $status as a judgement: $serverAnswered', async ({ status, serverAnswered }) => {
  answer = (response) => response.writeHead(status).end();
  const failure = await failureOf(executeGraphql(TWO_ORDERS));
  expect(failure).toBeInstanceOf(GraphqlRequestError);
  expect(failure).toMatchObject({ message: `HTTP ${status}`, httpStatus: status, serverAnswered });
});

it.each([
  {
    body: { data: { a: 1 }, errors: [{ message: 'one', extensions: { code: 7, rule: 'r' } }, { message: 'two' }] },
    failure: { message: 'one; two', serverAnswered: true, code: undefined, extensions: { code: 7, rule: 'r' } },
    clockNoted: true,
  },
  {
    body: { errors: [{ message: 'no' }, { message: 'later', extensions: { code: 'PERMISSION_DENIED' } }] },
    failure: { message: 'no; later', serverAnswered: true, code: undefined, extensions: undefined },
    clockNoted: true,
  },
  { body: { data: null }, failure: { message: 'Empty GraphQL response', serverAnswered: false }, clockNoted: true },
  { body: {}, failure: { message: 'Empty GraphQL response', serverAnswered: false }, clockNoted: false },
  { body: null, failure: { message: 'Empty GraphQL response', serverAnswered: false }, clockNoted: false },
  { body: { data: { a: 1 }, errors: [] }, failure: null, clockNoted: true },
  // The token may have been too old only by the server's clock.
  { status: 401, body: {}, failure: { message: 'HTTP 401' }, clockNoted: true },
])('judges the answer $body', async ({ status = 200, body, failure, clockNoted }) => {
  const db = openTillDb(':memory:');
  const detach = attachServerContactRecorder(db);
  answer = (response) => response.writeHead(status).end(JSON.stringify(body));
  const call = executeGraphql(TWO_ORDERS);
  if (failure) expect(await failureOf(call)).toMatchObject(failure);
  else expect(await call).toEqual(body!.data);
  expect(readServerContact(db) !== null).toBe(clockNoted);
  detach();
  db.close();
});

it.each([
  { stall: 'before its headers', answers: () => {} },
  { stall: 'in the middle of its body', answers: (response: ServerResponse) => response.write('{"data":') },
])('gives up on a server that stalls $stall', async ({ answers }) => {
  answer = answers;
  const failure = await failureOf(executeGraphql(TWO_ORDERS, {}, { timeoutMs: 100 }));
  expect(failure).toMatchObject({ message: 'no answer within 100ms', timedOut: true, serverAnswered: false });
});

it('answers nothing to a device that was wiped meanwhile', async () => {
  setRequestDeviceId('of the business');
  answer = (response) => {
    setRequestDeviceId('sold');
    response.end('{"data":{"customers":[]}}');
  };
  const failure = await failureOf(executeGraphql(TWO_ORDERS));
  expect(failure).toMatchObject({ message: 'the device was wiped before the answer came', serverAnswered: false });
});

it.each([
  { trouble: 'cuts the line', answers: (response: ServerResponse) => response.destroy() },
  { trouble: 'sends no JSON', answers: (response: ServerResponse) => response.end('<html>') },
])("passes on the client's own error when the server $trouble", async ({ answers }) => {
  answer = answers;
  const failure = await failureOf(executeGraphql(TWO_ORDERS));
  expect(failure).toBeInstanceOf(Error);
  expect(failure).not.toBeInstanceOf(GraphqlRequestError);
});
