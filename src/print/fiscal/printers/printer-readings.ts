import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';

/** How a fiscal printer was when the till last heard of it. */
export interface PrinterReading {
  reachable: boolean;
  health: PrinterHealth;
  /** It refused a document, and nobody has asked since how it is. */
  refuses: boolean;
}

const NOT_READY: ReadonlySet<PrinterHealth> = new Set(['no_paper', 'needs_z_closure', 'out_of_service']);

const WELL: PrinterReading = { reachable: true, health: 'ok', refuses: false };

/** It would refuse whatever it was given now. */
export const isNotReady = (health: PrinterHealth): boolean => NOT_READY.has(health);

export interface PrinterReadings {
  /** Without a health, it is as it was: all that is known is that it answers. */
  noteAnswer(printerId: string, health?: PrinterHealth): void;
  /** It gets nothing else until it is asked again: another printer may have what it lacks. */
  noteRefusal(printerId: string, health: PrinterHealth): void;
  noteSilence(printerId: string): void;
  /** One that nobody has talked to yet counts as reachable, and as ready. */
  isReachable(printerId: string): boolean;
  isReady(printerId: string): boolean;
  readingOf(printerId: string): PrinterReading;
}

/** `onAnswer` hears of every printer that answers: what waited for it may try again. */
export function createPrinterReadings(onAnswer: (printerId: string) => void): PrinterReadings {
  const readings = new Map<string, PrinterReading>();
  const readingOf = (printerId: string) => readings.get(printerId) ?? WELL;
  return {
    readingOf,
    isReachable: (printerId) => readingOf(printerId).reachable,
    isReady(printerId) {
      const { reachable, health, refuses } = readingOf(printerId);
      return reachable && !refuses && !isNotReady(health);
    },
    noteAnswer(printerId, health) {
      const before = readingOf(printerId);
      const asItWas = before.reachable ? before : WELL;
      readings.set(printerId, health === undefined ? asItWas : { ...WELL, health });
      onAnswer(printerId);
    },
    noteRefusal: (printerId, health) => void readings.set(printerId, { ...WELL, health, refuses: true }),
    noteSilence: (printerId) => void readings.set(printerId, { ...WELL, reachable: false }),
  };
}
