import type { PrinterSendResult } from './printer-send-result';
import { CONNECT_WATCHDOG_MS, tcpAttempt } from './tcp-attempt';

const SEND_WATCHDOG_MS = 10_000;

/** A printer has taken a sheet once it has closed the connection: until then the bytes may be lost on the way. */
export const sendOverTcp = (host: string, port: number | null, bytes: Uint8Array): Promise<PrinterSendResult> =>
  tcpAttempt<PrinterSendResult>(host, port, ({ address, settle, within }) => {
    let sent = false;
    /** Once the bytes are gone nobody knows what became of them, so this isn't a printer that was never reached. */
    const lost = (reason: 'unreachable' | 'timeout', detail: string) => ({
      ok: false as const,
      reason: sent ? ('sent_unconfirmed' as const) : reason,
      detail,
    });
    within(CONNECT_WATCHDOG_MS, () =>
      settle(lost('unreachable', address), 'stampa TCP: timeout di connessione', address),
    );
    return {
      connected(socket) {
        within(SEND_WATCHDOG_MS, () =>
          settle(lost('timeout', address), 'stampa TCP: timeout in invio', address, { sent }),
        );
        socket.write(bytes, (error) => {
          if (error) return settle({ ok: false, reason: 'write_failed', detail: error.message });
          sent = true;
          socket.end();
        });
      },
      failed: ({ message }) => settle(lost('unreachable', message), 'stampa TCP: errore di socket', address, message),
      closed: () => settle(sent ? { ok: true } : lost('unreachable', address)),
    };
  });
