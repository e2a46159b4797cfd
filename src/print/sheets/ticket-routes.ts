import { readTerminalRoutes } from '../../store/catalogue/readers/printers';
import type { StackCore } from '../stack/stack-core';

/** Which ticket printer this till uses for which department. */
export const ticketRoutesOf = ({ db, locationId, terminalId }: StackCore) =>
  readTerminalRoutes(db, locationId).filter((route) => route.terminalId === terminalId);
