import { toBase64 } from '../../platform/base64';
import { bluetooth } from '../../platform/bluetooth/index';
import type { Bluetooth } from '../../platform/bluetooth/bluetooth';
import { log } from '../../platform/log';
import { messageOf } from '../../domain/message-of';
import { pause } from '../../platform/pause';
import type { PrinterSendFailure, PrinterSendResult } from './printer-send-result';

const LIMIT_MS = 5000;
/** A printer that is left too soon drops the end of the sheet. */
const SETTLE_MS = 500;

export async function sendOverBluetooth(
  address: string,
  bytes: Uint8Array,
  device: Bluetooth = bluetooth,
): Promise<PrinterSendResult> {
  if (address === '') return { ok: false, reason: 'unreachable', detail: 'indirizzo vuoto' };
  if (!(await answersYes(device.requestPermissions(), 'stampa BT: richiesta permessi fallita'))) {
    return { ok: false, reason: 'permission_denied' };
  }
  if (!(await answersYes(device.isEnabled(), 'stampa BT: stato del Bluetooth illeggibile'))) {
    return { ok: false, reason: 'bluetooth_disabled' };
  }

  const failed = (reason: PrinterSendFailure) => ({ ok: false as const, reason, detail: address });
  let isSending = false;
  let isTooLate = false;
  async function attempt(): Promise<PrinterSendResult> {
    try {
      await device.connect(address);
      // Whoever asked has given up and sends the sheet anew: here it would come out a second time.
      if (isTooLate) return failed('timeout');
      isSending = true;
      const written = await device.write(address, toBase64(bytes));
      await pause(SETTLE_MS);
      return written ? { ok: true } : failed('write_failed');
    } catch (error) {
      log.warn('stampa BT: errore', messageOf(error));
      return failed('timeout');
    } finally {
      await device.disconnect(address).catch(() => {});
    }
  }
  async function limit(): Promise<PrinterSendResult> {
    await pause(LIMIT_MS);
    isTooLate = true;
    return failed(isSending ? 'sent_unconfirmed' : 'timeout');
  }
  return Promise.race([attempt(), limit()]);
}

async function answersYes(question: Promise<boolean>, failure: string): Promise<boolean> {
  try {
    return await question;
  } catch (error) {
    log.warn(failure, messageOf(error));
    return false;
  }
}
