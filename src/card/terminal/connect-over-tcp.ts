import { steadyNow } from '../../platform/steady-clock';
import { openTcp } from '../../platform/tcp/index';
import type { TcpSocket } from '../../platform/tcp/tcp';
import { log } from '../../platform/log';

export interface CardTerminalConnection {
  write(bytes: Uint8Array): void;
  /** One handler for all that comes. */
  onData(handler: (bytes: Uint8Array) => void): void;
  /** Called once, with the error when it was one that ended the connection. */
  onClose(handler: (error: Error | null) => void): void;
  /** The end follows soon, whatever the terminal does. */
  close(): void;
}

/** What an exchange needs from outside. */
export interface CardTerminalDeps {
  connect(host: string, port: number, connectTimeoutMs: number): Promise<CardTerminalConnection>;
  /** Milliseconds on a clock that nobody can set. */
  now(): number;
}

/** How long a terminal may take to hang up. It has one line, and the next charge needs it. */
export const CLOSE_FALLBACK_MS = 1000;
/** For a connection attempt that even its own time limit doesn't end. */
const CONNECT_GRACE_MS = 1000;

export const connectOverTcp: CardTerminalDeps['connect'] = (host, port, connectTimeoutMs) =>
  new Promise((resolve, reject) => {
    const address = `${host}:${port}`;
    let timer: ReturnType<typeof setTimeout>;
    let receive = (_bytes: Uint8Array) => {};
    let tellEnd: (error: Error | null) => void = (error) => reject(error ?? new Error(`${address} ha chiuso`));
    let ended = false;

    const end = (error: Error | null) => {
      if (ended) return;
      ended = true;
      clearTimeout(timer);
      socket.destroy();
      tellEnd(error);
    };
    const connectionOn = (open: TcpSocket): CardTerminalConnection => ({
      write: (bytes) =>
        open.write(bytes, (error) => {
          if (!error || ended) return;
          log.warn('carta: scrittura sul socket non riuscita', address, error.message);
          end(error);
        }),
      onData: (handler) => void (receive = handler),
      onClose: (handler) => void (tellEnd = handler),
      close() {
        open.end();
        timer = setTimeout(() => end(null), CLOSE_FALLBACK_MS);
      },
    });

    const socket = openTcp(
      { host, port, connectTimeoutMs },
      {
        connected(open) {
          if (ended) return open.destroy();
          clearTimeout(timer);
          tellEnd = () => {};
          resolve(connectionOn(open));
        },
        received: (bytes) => receive(bytes),
        failed: end,
        closed: () => end(null),
      },
    );
    timer = setTimeout(
      () => end(new Error(`timeout di connessione verso ${address}`)),
      connectTimeoutMs + CONNECT_GRACE_MS,
    );
  });

export const defaultCardTerminalDeps: CardTerminalDeps = { connect: connectOverTcp, now: steadyNow };
