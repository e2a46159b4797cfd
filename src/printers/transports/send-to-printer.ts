import { log } from '../../platform/log';
import type { CatalogPrinter, PrinterConnection } from '../../store/catalogue/records';
import type { PrinterSendResult } from './printer-send-result';
import { sendOverBluetooth } from './send-over-bluetooth';
import { sendOverTcp } from './send-over-tcp';
import { sendToSunmiInternal } from './sunmi';

export const PRINTER_CONNECTION_TYPES = ['ip', 'bluetooth', 'sunmi_internal'] as const satisfies PrinterConnection[];

type SheetTarget = Pick<CatalogPrinter, 'id' | 'connectionType' | 'address' | 'port'>;

const TRANSPORTS: Record<PrinterConnection, (to: SheetTarget, bytes: Uint8Array) => Promise<PrinterSendResult>> = {
  ip: ({ address, port }, bytes) => sendOverTcp(address ?? '', port, bytes),
  bluetooth: ({ address }, bytes) => sendOverBluetooth(address ?? '', bytes),
  sunmi_internal: (_printer, bytes) => sendToSunmiInternal(bytes),
};

/** Sends one sheet. Never fails: the reason in the answer says whether another try is worth it. */
export async function sendToPrinter(printer: SheetTarget, bytes: Uint8Array): Promise<PrinterSendResult> {
  const { id, connectionType } = printer;
  if (Object.hasOwn(TRANSPORTS, connectionType)) return TRANSPORTS[connectionType](printer, bytes);
  // The back office may know a connection that this build doesn't.
  log.warn('stampa: tipo di connessione sconosciuto', id, connectionType);
  return { ok: false, reason: 'unsupported_connection', detail: connectionType };
}
