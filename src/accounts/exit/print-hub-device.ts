import type { LocalDb } from '../../store/local-db';
import { iAmFiscalHub, isOrderTicketHubTerminal } from '../../store/catalogue/readers/tills';
import {
  readSelectedLocationId,
  readSelectedTerminalId,
  readTerminalClaimLost,
} from '../../store/settings/session-choice';

/** Whether the other tills of the location print through this one. */
export function isPrintHubDevice(db: LocalDb): boolean {
  const till = readSelectedTerminalId(db);
  const location = readSelectedLocationId(db);
  if (till === null || location === null || readTerminalClaimLost(db)) return false;
  return iAmFiscalHub(db, location, till) || isOrderTicketHubTerminal(db, location, till);
}
