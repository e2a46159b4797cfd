import { once } from 'node:events';
import { createServer } from 'node:http';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { DOOR_PATH, tcpThroughDoor } from '../../../src/platform/tcp/door';
import { startTicketPrinter } from '../ticket-printer/ticket-printer';
import type { TicketPrinter } from '../ticket-printer/ticket-printer';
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

/** What a page hears that sends one sheet. */
async function sendSheet({ key = KEY, origin = PAGE, port = printer.port }): Promise<string[]> {
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}${DOOR_PATH}`;
  const openTcp = tcpThroughDoor(key, () => new WebSocket(url, { origin }) as unknown as globalThis.WebSocket);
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
  expect(await sendSheet({ port })).toEqual([expect.stringContaining('ECONNREFUSED')]);
});

it.each([
  ['another site', { origin: 'http://localhost:9999' }],
  ['another user of the machine', { key: 'guessed' }],
])('keeps %s out', async (_who, caller) => {
  expect(await sendSheet(caller)).toHaveLength(1);
  expect(printer.sheets).toEqual([]);
});
