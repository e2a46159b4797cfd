import type { WebSocket } from 'ws';
import type { CallerEvents, TcpSocket } from '../../../src/platform/tcp/tcp';
import { carryOn, tellerOf } from './page-line';

/** A page that has gone away takes nobody. */
const TAKEN_WITHIN_MS = 10_000;

interface Caller {
  socket: TcpSocket;
  /** Said before anybody listened. */
  said: Uint8Array[];
  page: WebSocket | null;
  isGone: boolean;
}

const callers = new Map<string, Caller>();

/** Who has connected to a page that listens, until the page opens a line for them. */
export const waitingCallers = {
  add(id: string, socket: TcpSocket): { caller: string; events: CallerEvents } {
    const caller: Caller = { socket, said: [], page: null, isGone: false };
    callers.set(id, caller);
    const limit = setTimeout(() => callers.delete(id) && socket.destroy(), TAKEN_WITHIN_MS);
    limit.unref();
    const events: CallerEvents = {
      received: (bytes) => (caller.page ? caller.page.send(bytes) : void caller.said.push(bytes)),
      failed: ({ message: error }) => void (caller.page && tellerOf(caller.page)({ news: 'failed', error })),
      closed() {
        caller.isGone = true;
        caller.page?.close();
      },
    };
    return { caller: id, events };
  },

  take(id: string, page: WebSocket): void {
    const caller = callers.get(id);
    callers.delete(id);
    if (!caller) return page.close();
    caller.page = page;
    carryOn(page, caller.socket);
    tellerOf(page)({ news: 'connected' });
    for (const bytes of caller.said) page.send(bytes);
    if (caller.isGone) page.close();
  },
};
