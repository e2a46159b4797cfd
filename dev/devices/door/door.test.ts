import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import {
  discoveryThroughDoor,
  DOOR_PATH,
  listenThroughDoor,
  tcpThroughDoor,
  type Door,
} from '../../../src/platform/tcp/door';
import type { TcpSocket } from '../../../src/platform/tcp/tcp';
import { startTicketPrinter, type TicketPrinter } from '../ticket-printer/ticket-printer';
import { serveDoor } from './door';

const KEY = 'k'.repeat(43);
const PAGE = 'http://localhost:8080';

let server: Server;
let printer: TicketPrinter;
let door: ReturnType<typeof serveDoor>;

beforeEach(async () => {
  server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  printer = await startTicketPrinter();
  door = serveDoor(server, { key: KEY, origin: PAGE });
});
afterEach(async () => {
  door.stop();
  server.close();
  await printer.stop();
});

function doorOf({ key = KEY, origin = PAGE }): Door {
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}${DOOR_PATH}`;
  return { key, openLine: () => new WebSocket(url, { origin }) as unknown as globalThis.WebSocket };
}

/** What a page hears that sends one sheet. */
async function sendSheet({ port = printer.port, ...page }: { port?: number; key?: string; origin?: string }) {
  const openTcp = tcpThroughDoor(doorOf(page));
  const heard: string[] = [];
  await new Promise<void>((closed) => {
    openTcp(
      { host: '127.0.0.1', port, connectTimeoutMs: 1000 },
      {
        connected(socket) {
          heard.push('connected');
          socket.write(new TextEncoder().encode('Tavolo 12\n'), (error) => {
            heard.push(error?.message ?? 'written');
            socket.end();
          });
        },
        failed: ({ message }) => heard.push(message),
        closed,
      },
    );
  });
  return heard;
}

it('lets the till’s page through to a printer', async () => {
  expect(await sendSheet({})).toEqual(['connected', 'written']);
  expect(printer.sheets.map((paper) => paper.trim())).toEqual(['Tavolo 12']);
  const { port } = printer;
  await printer.stop();
  expect(await sendSheet({ port })).toEqual([expect.stringMatching(/refused/i)]);
});

it('is a network between the pages of several devices', async () => {
  const till = doorOf({});
  const handheld = doorOf({ origin: 'http://palmare.localhost:8080' });
  const heard: string[] = [];
  const hear = (who: string) => (bytes: Uint8Array) => void heard.push(`${who}: ${new TextDecoder().decode(bytes)}`);
  const say = (socket: TcpSocket, text: string) => socket.write(new TextEncoder().encode(text), () => {});
  const listening = Promise.withResolvers<void>();
  const over = Promise.withResolvers<void>();

  const served = listenThroughDoor(till)(47823, {
    listening: () => listening.resolve(),
    accepted(caller) {
      say(caller, 'benvenuto');
      return { received: hear('till'), failed() {}, closed: over.resolve };
    },
    failed() {},
  });
  await listening.promise;
  const service = { type: '_pos-till._tcp', name: 'cassa-1' };
  const discovery = discoveryThroughDoor(till);
  await discovery.publish(service, 47823);
  const found = () => discoveryThroughDoor(handheld).resolve(service, 1000);
  await expect.poll(found).toEqual({ address: await discovery.localIpv4(), port: 47823 });

  const { address: host, port } = (await found())!;
  const target = { host, port, connectTimeoutMs: 1000 };
  const socket = tcpThroughDoor(handheld)(target, {
    connected: (opened) => say(opened, 'ciao'),
    received(bytes) {
      hear('handheld')(bytes);
      socket.destroy();
    },
    failed() {},
    closed() {},
  });
  await over.promise;
  expect(heard.toSorted()).toEqual(['handheld: benvenuto', 'till: ciao']);
  await Promise.all([discovery.unpublish(), served.close()]);
  await expect.poll(found).toBeNull();
});

it.each([
  ['another site', { origin: 'http://localhost:9999' }],
  ['a site that only looks like one of ours', { origin: 'http://evil.example/.localhost:8080' }],
  ['another user of the machine', { key: 'guessed' }],
])('keeps %s out', async (_who, caller) => {
  expect(await sendSheet(caller)).toHaveLength(1);
  expect(printer.sheets).toEqual([]);
});
