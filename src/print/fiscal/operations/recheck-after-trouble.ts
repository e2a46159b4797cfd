import type { FiscalVendor } from '../../../printers/fiscal/printer-config';
import type { HeardOfRt } from '../printers/printer-readings';

interface Printers {
  vendorOf(printerId: string): FiscalVendor | null;
  forgetCheck(printerId: string): void;
}

/** A printer that was off, or out of service, may come back with other settings: they are looked at again. */
export function createRecheckAfterTrouble({ vendorOf, forgetCheck }: Printers) {
  const outOfService = new Set<string>();
  return ({ reading: { printerId, reachable, health }, before, wasAsked }: HeardOfRt): void => {
    if (!reachable) {
      // This make is often silent for a moment, and keeps its settings.
      if (vendorOf(printerId) !== 'ditron') forgetCheck(printerId);
    } else if (wasAsked && health === 'out_of_service') {
      outOfService.add(printerId);
    } else if ((wasAsked || before?.reachable === false) && outOfService.delete(printerId)) {
      forgetCheck(printerId);
    }
  };
}
