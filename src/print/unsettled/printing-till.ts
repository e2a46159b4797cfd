import { isFiscalHubDevice } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../../store/settings/session-choice';
import type { PrintStack } from '../stack/print-stack';
import type { PrintingTill } from './unsettled-jobs';

/** The printing of this device, while it runs. */
export interface Printing {
  db: LocalDb;
  stack: Pick<PrintStack, 'fiscalTrouble' | 'queue'>;
}

export function printingTill({ db, stack }: Printing): PrintingTill {
  const locationId = readSelectedLocationId(db) ?? '';
  return {
    locationId,
    fiscalTrouble: stack.fiscalTrouble(),
    isFiscalHub: isFiscalHubDevice(db, locationId, readSelectedTerminalId(db) ?? ''),
    heldUp: stack.queue.heldUp(),
  };
}

/** What the printers answer stands in no table: another text once that has changed. */
export const printersSay = ({ stack }: Printing): string =>
  JSON.stringify([stack.fiscalTrouble(), ...stack.queue.heldUp()]);
