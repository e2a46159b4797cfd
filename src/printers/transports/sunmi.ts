import { toBase64 } from '../../platform/base64';
import { sunmiPrinter } from '../../platform/sunmi-printer/index';
import type { SunmiPrinter } from '../../platform/sunmi-printer/sunmi-printer';
import { log } from '../../platform/log';
import { messageOf } from '../../domain/message-of';
import type { PrinterSendFailure, PrinterSendResult } from './printer-send-result';

/** Normal, preparing, and the cutter back in order. */
const HEALTHY_STATES = [1, 2, 8];
const FAILURES: Readonly<Record<number, PrinterSendFailure>> = { 4: 'out_of_paper', 505: 'no_printer_detected' };

const LIMIT_MS = 10_000;

class SilentServiceError extends Error {}

/** The service of the printer may be gone, and then it answers nothing. */
function inTime<Answer>(answer: Promise<Answer>): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout>;
  const late = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new SilentServiceError('il servizio di stampa non risponde')), LIMIT_MS);
  });
  return Promise.race([answer, late]).finally(() => clearTimeout(timer));
}

/** The printer built into a Sunmi terminal. */
export function createSunmi(printer: SunmiPrinter) {
  let prepared: Promise<boolean> | null = null;

  /** Once for the life of the app; after a failure the next sheet tries again. */
  const prepare = () =>
    (prepared ??= inTime(printer.prepare()).then(
      () => true,
      (error: unknown) => {
        log.warn('stampa Sunmi: prepare() fallita', messageOf(error));
        prepared = null;
        return false;
      },
    ));

  return {
    async send(bytes: Uint8Array): Promise<PrinterSendResult> {
      if (!(await prepare())) return { ok: false, reason: 'no_printer_detected', detail: 'prepare' };
      try {
        await inTime(printer.sendRaw(toBase64(bytes)));
      } catch (error) {
        prepared = null;
        log.warn('stampa Sunmi: invio fallito', messageOf(error));
        // It may have the sheet all the same.
        const reason = error instanceof SilentServiceError ? 'sent_unconfirmed' : 'write_failed';
        return { ok: false, reason, detail: messageOf(error) };
      }
      try {
        const { state, description } = await inTime(printer.readState());
        if (HEALTHY_STATES.includes(state)) return { ok: true };
        log.warn("stampa Sunmi: stato non sano dopo l'invio", state);
        return { ok: false, reason: FAILURES[state] ?? 'write_failed', detail: description };
      } catch (error) {
        log.warn('stampa Sunmi: stato illeggibile', messageOf(error));
        return { ok: false, reason: 'sent_unconfirmed', detail: messageOf(error) };
      }
    },

    /** Nothing waits for the drawer. */
    openCashDrawer(): void {
      const open = async () => {
        if (printer.openDrawer && (await prepare())) await printer.openDrawer();
      };
      open().catch((error: unknown) => log.info('cassetto Sunmi: non aperto', messageOf(error)));
    },
  };
}

const sunmi = createSunmi(sunmiPrinter);
export const sendToSunmiInternal = sunmi.send;
export const openSunmiCashDrawer = sunmi.openCashDrawer;
