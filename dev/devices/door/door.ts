import { createHash, timingSafeEqual } from 'node:crypto';
import type { Server } from 'node:http';
import { WebSocketServer } from 'ws';
import type { RawData, WebSocket } from 'ws';
import { DOOR_PATH, END } from '../../../src/platform/tcp/door';
import type { DoorNews, DoorOpening } from '../../../src/platform/tcp/door';
import { openTcp } from '../../../src/platform/tcp/index.node';

interface DoorOptions {
  /** Only who has it gets through; whoever started the till finds it in the till's address. */
  key: string;
  /** Where the till's page comes from. */
  origin: string;
}

const LOOPBACK = /^(::ffff:)?127\.|^::1$/;

/**
 * Opens TCP connections for the till's page, which can open none. It stands on this machine, in front of every device
 * of the restaurant's network: other sites are kept out by the origin, and other users of the machine by the key.
 */
export function serveDoor(server: Server, { key, origin }: DoorOptions): { stop(): void } {
  const pages = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, socket, head) => {
    if (request.url !== DOOR_PATH) return;
    if (request.headers.origin !== origin || !LOOPBACK.test(request.socket.remoteAddress ?? '')) {
      return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
    }
    pages.handleUpgrade(request, socket, head, (page) => {
      page.on('error', () => page.terminate());
      page.once('message', (opening) => letThrough(page, opening, key));
    });
  });
  return {
    stop() {
      for (const page of pages.clients) page.terminate();
    },
  };
}

function letThrough(page: WebSocket, message: RawData, key: string): void {
  const tell = (news: DoorNews) => page.send(JSON.stringify(news));
  const opening = readOpening(message);
  if (!opening || !sameKey(opening.key, key)) {
    tell({
      news: 'failed',
      error: 'apri la cassa dall’indirizzo che npm start ha scritto: questa pagina non ha la chiave',
    });
    return page.close();
  }
  const device = openTcp(opening, {
    connected: () => tell({ news: 'connected' }),
    received: (bytes) => page.send(bytes),
    failed: ({ message: error }) => tell({ news: 'failed', error }),
    closed: () => page.close(),
  });
  page.on('message', (data, isBinary) => {
    if (isBinary) device.write(data as Buffer, (error) => tell({ news: 'written', error: error?.message }));
    else if (String(data) === END) device.end();
  });
  page.on('close', () => device.destroy());
}

function readOpening(message: RawData): DoorOpening | null {
  try {
    const { key, host, port, connectTimeoutMs } = JSON.parse(String(message)) as DoorOpening;
    return { key: String(key), host: String(host), port: Number(port), connectTimeoutMs: Number(connectTimeoutMs) };
  } catch {
    return null;
  }
}

const digest = (text: string) => createHash('sha256').update(text).digest();
const sameKey = (given: string, key: string) => timingSafeEqual(digest(given), digest(key));
