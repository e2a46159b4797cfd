import { readTerminals } from '../../store/catalogue/readers/tills';
import type { CatalogTerminal } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { readSelectedTerminalId } from '../../store/settings/session-choice';

/** The till that this device is, or null while it is none of the location's. */
export function readSelectedTerminal(db: LocalDb, locationId: string): CatalogTerminal | null {
  const terminalId = readSelectedTerminalId(db);
  return readTerminals(db, locationId).find(({ id }) => id === terminalId) ?? null;
}
