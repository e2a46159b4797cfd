import { createHash, timingSafeEqual } from 'node:crypto';
import type { Server } from 'node:http';
import { WebSocketServer, type WebSocket } from 'ws';
import { isRecord, parseJson } from '../../../src/domain/json';
import { DOOR_PATH } from '../../../src/platform/tcp/door';
import { createLan, type Lan } from '../lan';
import { answerPage } from './answer-page';
import { tellerOf } from './page-line';

interface DoorOptions {
  /** Only who has it gets through; whoever started the till finds it in the till's address. */
  key: string;
  /** Where the till's page comes from. Its sub-domains are the other devices: a browser keeps each one's files apart. */
  origin: string;
  lan?: Lan;
}

const LOOPBACK = /^(::ffff:)?127\.|^::1$/;

/**
 * The network of the till's page, which can reach none itself. It stands on this machine, in front of every device of
 * the restaurant's network: other sites are kept out by the origin, and other users of the machine by the key.
 */
export function serveDoor(server: Server, { key, origin, lan = createLan() }: DoorOptions): { stop(): void } {
  const pages = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, socket, head) => {
    if (request.url !== DOOR_PATH) return;
    const device = deviceNameOf(request.headers.origin, origin);
    if (device === null || !LOOPBACK.test(request.socket.remoteAddress ?? '')) {
      return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
    }
    pages.handleUpgrade(request, socket, head, (page) => {
      page.on('error', () => page.terminate());
      page.once('message', (message) => {
        const opening = parseJson(String(message));
        if (isRecord(opening) && sameKey(String(opening.key), key))
          return answerPage(page, opening, lan.device(device));
        turnAway(page);
      });
    });
  });
  return {
    stop() {
      for (const page of pages.clients) page.terminate();
    },
  };
}

/** "http://cassa-2.localhost:8080" is "cassa-2", the till's own address ""; null for any other site. */
function deviceNameOf(from: string | undefined, origin: string): string | null {
  if (from === origin) return '';
  const [scheme, host] = origin.split('//') as [string, string];
  const name =
    from?.startsWith(`${scheme}//`) && from.endsWith(`.${host}`) ? from.slice(scheme.length + 2, -host.length - 1) : '';
  return /^[\w-]+$/.test(name) ? name : null;
}

function turnAway(page: WebSocket): void {
  const error = 'apri la cassa dall’indirizzo che npm start ha scritto: questa pagina non ha la chiave';
  tellerOf(page)({ news: 'failed', error });
  page.close();
}

const digest = (text: string) => createHash('sha256').update(text).digest();
const sameKey = (given: string, key: string) => timingSafeEqual(digest(given), digest(key));
