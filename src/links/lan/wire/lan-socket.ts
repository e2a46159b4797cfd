import { utf8ToBytes } from '@noble/hashes/utils.js';
import type { CallerEvents, ListenTcp, OpenTcp, TcpSocket } from '../../../platform/tcp/tcp';
import { log } from '../../../platform/log';

/** A connection between a mother till and a handheld, at either end. */
export interface LanSocket {
  write(text: string): void;
  /** Until somebody listens, nobody is told. */
  onData(listener: (bytes: Uint8Array) => void): void;
  onClose(listener: () => void): void;
  /** Nobody is told of it. */
  close(): void;
}

export type ConnectLan = (host: string, port: number) => Promise<LanSocket>;

export interface LanServer {
  close(): Promise<void>;
}

export type ListenLan = (port: number, on: { connection(socket: LanSocket): void; failed(): void }) => LanServer;

const CONNECT_TIMEOUT_MS = 3000;

export const connectLanOver =
  (openTcp: OpenTcp): ConnectLan =>
  (host, port) =>
    new Promise((resolve, reject) => {
      let end: SocketEnd | null = null;
      openTcp(
        { host, port, connectTimeoutMs: CONNECT_TIMEOUT_MS },
        {
          connected(socket) {
            end = socketEnd(socket);
            resolve(end.socket);
          },
          received: (bytes) => end?.events.received!(bytes),
          failed: (error) => (end ? end.events.failed(error) : reject(error)),
          closed: () => (end ? end.events.closed() : reject(new Error(`closed before connecting to ${host}:${port}`))),
        },
      );
    });

/** A till that comes back listens where it did before, so each server waits until the one before has left. */
export function listenLanOver(listenTcp: ListenTcp): ListenLan {
  let lastClosed: Promise<unknown> = Promise.resolve();
  return (port, on) => {
    let isWanted = true;
    const opened = lastClosed.then(() => {
      if (!isWanted) return null;
      return listenTcp(port, {
        accepted(caller) {
          const { socket, events } = socketEnd(caller, ({ message }) =>
            log.info('madre: connessione di un palmare in errore', message),
          );
          on.connection(socket);
          return events;
        },
        failed({ message }) {
          log.warn('madre: server in rete locale non avviato', message);
          on.failed();
        },
      });
    });
    return {
      async close() {
        isWanted = false;
        const closed = opened.then((server) => server?.close());
        lastClosed = closed;
        await closed;
      },
    };
  };
}

interface SocketEnd {
  socket: LanSocket;
  events: CallerEvents;
}

function socketEnd(tcp: TcpSocket, onError: (error: Error) => void = () => {}): SocketEnd {
  let isClosed = false;
  let hearData = (_bytes: Uint8Array): void => {};
  let hearClose = (): void => {};

  function closed(): void {
    if (isClosed) return;
    isClosed = true;
    hearClose();
  }
  function failed(error: Error): void {
    if (isClosed) return;
    onError(error);
    tcp.destroy();
    closed();
  }
  return {
    socket: {
      write: (text) => tcp.write(utf8ToBytes(text), (error) => void (error && failed(error))),
      onData: (listener) => void (hearData = listener),
      onClose: (listener) => void (hearClose = listener),
      close() {
        isClosed = true;
        tcp.destroy();
      },
    },
    events: { received: (bytes) => void (isClosed || hearData(bytes)), failed, closed },
  };
}
