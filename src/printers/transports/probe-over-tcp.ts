import { openTcp } from '../../platform/tcp/index';
import { log } from '../../store/log';
import { CONNECT_TIMEOUT_MS, CONNECT_WATCHDOG_MS, DEFAULT_RAW_PRINTER_PORT } from './send-over-tcp';

export type ProbeOutcome = { ok: true } | { ok: false; reason: 'unreachable'; detail: string };

/** Some printers refuse the next connection when one closes as soon as it opened. */
const LINGER_MS = 250;

/** Whether something listens there. Nothing is ever written: a printer would print it. */
export function probeOverTcp(host: string, port?: number | null): Promise<ProbeOutcome> {
  if (host === '') return Promise.resolve({ ok: false, reason: 'unreachable', detail: 'indirizzo vuoto' });
  const target = { host, port: port ?? DEFAULT_RAW_PRINTER_PORT, connectTimeoutMs: CONNECT_TIMEOUT_MS };
  const address = `${host}:${target.port}`;

  return new Promise((resolve) => {
    let connected = false;
    let settled = false;
    let linger: ReturnType<typeof setTimeout> | undefined;
    const settle = (outcome: ProbeOutcome, ...warning: unknown[]) => {
      if (settled) return;
      settled = true;
      if (warning.length > 0) log.warn(...warning);
      clearTimeout(watchdog);
      clearTimeout(linger);
      socket.destroy();
      resolve(outcome);
    };
    const reached = (detail: string): ProbeOutcome =>
      connected ? { ok: true } : { ok: false, reason: 'unreachable', detail };

    const socket = openTcp(target, {
      connected() {
        connected = true;
        linger = setTimeout(() => socket.end(), LINGER_MS);
      },
      failed: ({ message }) => settle(reached(message), 'sonda TCP: errore di socket', address, message),
      closed: () => settle(reached(address)),
    });
    const watchdog = setTimeout(
      () =>
        settle({ ok: false, reason: 'unreachable', detail: address }, 'sonda TCP: timeout di connessione', address),
      CONNECT_WATCHDOG_MS,
    );
  });
}
