import { CONNECT_WATCHDOG_MS, tcpAttempt, type Unreachable } from './tcp-attempt';

/** Some printers refuse the next connection when one closes as soon as it opened. */
const LINGER_MS = 250;

/** Whether something listens there. Nothing is ever written: a printer would print it. */
export const probeOverTcp = (host: string, port?: number | null): Promise<{ ok: true } | Unreachable> =>
  tcpAttempt<{ ok: true }>(host, port, ({ address, settle, within }) => {
    let connected = false;
    const unreachable = (detail: string): Unreachable => ({ ok: false, reason: 'unreachable', detail });
    const reached = (detail: string) => (connected ? { ok: true as const } : unreachable(detail));
    within(CONNECT_WATCHDOG_MS, () => settle(unreachable(address), 'sonda TCP: timeout di connessione', address));
    return {
      connected(socket) {
        connected = true;
        setTimeout(() => socket.end(), LINGER_MS);
      },
      failed: ({ message }) => settle(reached(message), 'sonda TCP: errore di socket', address, message),
      closed: () => settle(reached(address)),
    };
  });
