import { parseJson } from '../../../domain/json';
import { effectiveRegisterLayout } from '../../../domain/register/layout/effective-layout';
import type { RegisterLayout } from '../../../domain/register/layout/register-layout';
import { log } from '../../../platform/log';
import { readCatalogEntity } from '../../../store/catalogue/catalogue-store';
import { DiskError } from '../../../store/db/disk-error';
import type { LocalDb } from '../../../store/local-db';
import { isHandheldDevice, readSelectedTerminalId } from '../../../store/settings/session-choice';

/** The register as the business arranged it for this till; null for the till's own, which any fault falls back to. */
export function readRegisterLayout(db: LocalDb, locationId: string): RegisterLayout | null {
  try {
    const terminalId = readSelectedTerminalId(db);
    const ofTill = terminalId === null ? undefined : readDocument(db, locationId, `terminal:${terminalId}`);
    return effectiveRegisterLayout({
      locationLayout: readDocument(db, locationId, 'location') ?? null,
      terminalLayouts: terminalId === null || ofTill === undefined ? {} : { [terminalId]: ofTill },
      terminalId,
      handheld: isHandheldDevice(db),
    });
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('cassa: layout non letto, resta la cassa standard', error);
    return null;
  }
}

/** Undefined when there is none. One that can't be read is null: a till that has its own never takes the location's. */
function readDocument(db: LocalDb, locationId: string, id: string): unknown {
  const row = readCatalogEntity(db, 'registerLayout', locationId, id);
  return row === null ? undefined : (parseJson(row.json) ?? null);
}
