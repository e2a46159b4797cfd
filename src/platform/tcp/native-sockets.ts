import { DeviceEventEmitter, NativeModules } from 'react-native';
import { fromBase64, toBase64 } from '../base64';
import type { CallerEvents, ListenTcp, TcpEvents, TcpSocket } from './tcp';

/** The app's own module (dev/android). Whatever comes of a call is news of the number that it names. */
export const nativeSockets = NativeModules.Sockets as {
  connect(id: number, host: string, port: number, limitMs: number): void;
  connectSelfSigned(id: number, host: string, port: number, limitMs: number, certificate: string): void;
  connectBluetooth(id: number, address: string, service: string): void;
  write(id: number, base64: string): void;
  end(id: number): void;
  destroy(id: number): void;
  listen(id: number, port: number): void;
  stopListening(id: number): void;
};

type Event = 'connected' | 'received' | 'written' | 'ended' | 'listening' | 'called' | 'stranger' | 'failed' | 'closed';
/** What each event says: Base64, a number, what went wrong, or nothing. */
type Hearing = { [One in Event]?: (detail: string) => unknown };

const CLOSED = 'la connessione è chiusa';

const hearing = new Map<number, Hearing>();
let lastId = 0;

DeviceEventEmitter.addListener('Sockets', ({ id, event, detail }: { id: number; event: Event; detail: string }) =>
  hearing.get(id)?.[event]?.(detail),
);

/** `connect` says where to, once somebody hears what comes of it. */
export function openSocket(on: TcpEvents, connect: (id: number) => void): TcpSocket {
  const id = (lastId += 1);
  const { socket, hear } = connection(id);
  hear(on);
  connect(id);
  return socket;
}

export const listenTcp: ListenTcp = (port, on) => {
  const id = (lastId += 1);
  const closed = new Promise<void>((resolve) => {
    hearing.set(id, {
      listening: (real) => on.listening?.(Number(real)),
      called(caller) {
        const { socket, hear } = connection(Number(caller));
        hear(on.accepted(socket));
      },
      failed: (problem) => on.failed(new Error(problem)),
      closed() {
        hearing.delete(id);
        resolve();
      },
    });
  });
  nativeSockets.listen(id, port);
  return {
    close() {
      nativeSockets.stopListening(id);
      return closed;
    },
  };
};

function connection(id: number) {
  const waiting: ((error: Error | null) => void)[] = [];
  let isGivenUp = false;
  let isClosed = false;

  const socket: TcpSocket = {
    write(bytes, written) {
      if (isClosed) return written(new Error(CLOSED));
      waiting.push(written);
      nativeSockets.write(id, toBase64(bytes));
    },
    end: () => nativeSockets.end(id),
    destroy() {
      isGivenUp = true;
      nativeSockets.destroy(id);
    },
  };
  const hear = (on: CallerEvents & Partial<TcpEvents>) =>
    hearing.set(id, {
      // Whoever gave up in the meantime has already said that nothing was sent.
      connected: () => isGivenUp || on.connected?.(socket),
      received: (bytes) => isGivenUp || on.received?.(fromBase64(bytes)),
      written: (problem: string | null) => waiting.shift()?.(problem === null ? null : new Error(problem)),
      ended: () => nativeSockets.end(id),
      stranger: (certificate) => on.stranger?.(certificate),
      failed: (problem) => on.failed(new Error(problem)),
      closed() {
        isClosed = true;
        hearing.delete(id);
        for (const written of waiting.splice(0)) written(new Error(CLOSED));
        on.closed();
      },
    });
  return { socket, hear };
}
