import type { HeardOfRt } from '../printers/printer-readings';

interface Printers {
  /** Whether its silence may mean other settings. */
  rechecksAfterSilence(printerId: string): boolean;
  forgetCheck(printerId: string): void;
}

/** A printer that was off, or out of service, may come back with other settings: they are looked at again. */
export function createRecheckAfterTrouble({ rechecksAfterSilence, forgetCheck }: Printers) {
  const outOfService = new Set<string>();
  return ({ reading: { printerId, reachable, health }, before, wasAsked }: HeardOfRt): void => {
    if (!reachable) {
      if (rechecksAfterSilence(printerId)) forgetCheck(printerId);
    } else if (wasAsked && health === 'out_of_service') {
      outOfService.add(printerId);
    } else if ((wasAsked || before?.reachable === false) && outOfService.delete(printerId)) {
      forgetCheck(printerId);
    }
  };
}
