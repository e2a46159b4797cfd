import { log } from '../../platform/log';
import type { LocalDb } from '../local-db';
import { SETTING_KEYS, settingKeyFor } from './setting-keys';
import { clearSetting, readSetting, writeSetting } from './settings';

const knownKey = (printerId: string) => settingKeyFor(SETTING_KEYS.printerCertificate, printerId);
const newKey = (printerId: string) => settingKeyFor(SETTING_KEYS.newPrinterCertificate, printerId);

/** Null for a printer that this device hasn't met yet, or can't look up now: it will ask who that is. Never fails. */
export function readPrinterCertificate(db: LocalDb, printerId: string): string | null {
  try {
    return readSetting(db, knownKey(printerId));
  } catch {
    return null;
  }
}

/** What the printer shows in place of the one that it is known by, until somebody says that it is ours. */
export const readNewPrinterCertificate = (db: LocalDb, printerId: string) => readSetting(db, newKey(printerId));

/** Those in use that wait for somebody to say that they are ours. */
export const unconfirmedPrinters = <Printer extends { id: string; enabled: boolean }>(
  db: LocalDb,
  printers: readonly Printer[],
) =>
  printers.flatMap((printer) => {
    const certificate = printer.enabled ? readNewPrinterCertificate(db, printer.id) : null;
    return certificate === null ? [] : { ...printer, certificate };
  });

/** Whether it is the printer that this device knows, as the first one that it meets will be. Never fails. */
export function isKnownPrinter(db: LocalDb, printerId: string, shown: string): boolean {
  try {
    const known = readSetting(db, knownKey(printerId));
    const unanswered = readNewPrinterCertificate(db, printerId);
    const isKnown = known === null || known === shown;
    if (!isKnown && unanswered !== shown) writeSetting(db, newKey(printerId), shown);
    if (known === null || (isKnown && unanswered !== null)) takePrinterCertificate(db, printerId, shown);
    return isKnown;
  } catch (error) {
    log.warn('stampa fiscale: certificato della RT non annotato', printerId, error);
    return false;
  }
}

/** From now on this is the printer, and no other. */
export function takePrinterCertificate(db: LocalDb, printerId: string, certificate: string): void {
  db.transaction(() => {
    writeSetting(db, knownKey(printerId), certificate);
    clearSetting(db, newKey(printerId));
  });
}
