import { log } from '../../platform/log';
import { openTcp } from '../../platform/tcp/index';
import type { TcpEvents } from '../../platform/tcp/tcp';

export const DEFAULT_RAW_PRINTER_PORT = 9100;
const CONNECT_TIMEOUT_MS = 4000;
/** For a connection attempt that even its own time limit doesn't end. */
export const CONNECT_WATCHDOG_MS = 5000;

export interface Unreachable {
  ok: false;
  reason: 'unreachable';
  detail: string;
}

export interface TcpAttempt<Outcome> {
  /** The printer's, for the log. */
  address: string;
  /** Ends the connection. The first outcome counts, whatever the socket still says. */
  settle(outcome: Outcome | Unreachable, ...warning: unknown[]): void;
  /** What happens unless the attempt is settled in time; a new limit replaces the last. */
  within(ms: number, otherwise: () => void): void;
}

/** One connection to a printer, from opening it to the one outcome that it has. */
export function tcpAttempt<Outcome>(
  host: string,
  port: number | null | undefined,
  begin: (attempt: TcpAttempt<Outcome>) => TcpEvents,
): Promise<Outcome | Unreachable> {
  if (host === '') return Promise.resolve({ ok: false, reason: 'unreachable', detail: 'indirizzo vuoto' });
  const target = { host, port: port ?? DEFAULT_RAW_PRINTER_PORT, connectTimeoutMs: CONNECT_TIMEOUT_MS };

  return new Promise((resolve) => {
    let settled = false;
    let watchdog: ReturnType<typeof setTimeout> | undefined;
    const events = begin({
      address: `${host}:${target.port}`,
      settle(outcome, ...warning) {
        if (settled) return;
        settled = true;
        if (warning.length > 0) log.warn(...warning);
        clearTimeout(watchdog);
        socket.destroy();
        resolve(outcome);
      },
      within(ms, otherwise) {
        clearTimeout(watchdog);
        watchdog = setTimeout(otherwise, ms);
      },
    });
    const socket = openTcp(target, events);
  });
}
