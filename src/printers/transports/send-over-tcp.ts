import { openTcp } from '../../platform/tcp/index';
import { log } from '../../store/log';
import type { PrinterSendResult } from './printer-send-result';

export const DEFAULT_RAW_PRINTER_PORT = 9100;

export const CONNECT_TIMEOUT_MS = 4000;
/** For a connection attempt that even its own time limit doesn't end. */
export const CONNECT_WATCHDOG_MS = 5000;
const SEND_WATCHDOG_MS = 10_000;

/** A printer has taken a sheet once it has closed the connection: until then the bytes may be lost on the way. */
export function sendOverTcp(host: string, port: number | null, bytes: Uint8Array): Promise<PrinterSendResult> {
  if (host === '') return Promise.resolve({ ok: false, reason: 'unreachable', detail: 'indirizzo vuoto' });
  const target = { host, port: port ?? DEFAULT_RAW_PRINTER_PORT, connectTimeoutMs: CONNECT_TIMEOUT_MS };
  const address = `${host}:${target.port}`;

  return new Promise((resolve) => {
    let sent = false;
    let settled = false;
    const settle = (result: PrinterSendResult, ...warning: unknown[]) => {
      if (settled) return;
      settled = true;
      if (warning.length > 0) log.warn(...warning);
      clearTimeout(watchdog);
      socket.destroy();
      resolve(result);
    };
    /** What became of the bytes is unknown once they are gone, and a sheet that was lost is worth a second one. */
    const lost = (reason: 'unreachable' | 'timeout', detail: string): PrinterSendResult => ({
      ok: false,
      reason: sent ? 'sent_unconfirmed' : reason,
      detail,
    });

    const socket = openTcp(target, {
      connected() {
        if (settled) return;
        clearTimeout(watchdog);
        watchdog = setTimeout(
          () => settle(lost('timeout', address), 'stampa TCP: timeout in invio', address, { sent }),
          SEND_WATCHDOG_MS,
        );
        socket.write(bytes, (error) => {
          if (error) return settle({ ok: false, reason: 'write_failed', detail: error.message });
          sent = true;
          socket.end();
        });
      },
      failed: ({ message }) => settle(lost('unreachable', message), 'stampa TCP: errore di socket', address, message),
      closed: () => settle(sent ? { ok: true } : lost('unreachable', address)),
    });
    let watchdog = setTimeout(
      () => settle(lost('unreachable', address), 'stampa TCP: timeout di connessione', address),
      CONNECT_WATCHDOG_MS,
    );
  });
}
