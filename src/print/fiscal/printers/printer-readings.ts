import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';

/** How a fiscal printer was when the till last heard of it. */
export interface PrinterReading {
  reachable: boolean;
  health: PrinterHealth;
}

const NOT_READY: ReadonlySet<PrinterHealth> = new Set(['no_paper', 'needs_z_closure', 'out_of_service']);

/** It would refuse whatever it was given now. */
export const isNotReady = (health: PrinterHealth): boolean => NOT_READY.has(health);

export interface PrinterReadings {
  /** Without a health, it is as it was: all that is known is that it answers. */
  noteAnswer(printerId: string, health?: PrinterHealth): void;
  noteSilence(printerId: string): void;
  /** One that nobody has talked to yet counts as reachable, and as ready. */
  isReachable(printerId: string): boolean;
  isReady(printerId: string): boolean;
}

/** `onAnswer` hears of every printer that answers: what waited for it may try again. */
export function createPrinterReadings(onAnswer: (printerId: string) => void): PrinterReadings {
  const readings = new Map<string, PrinterReading>();
  const isReachable = (printerId: string) => readings.get(printerId)?.reachable ?? true;
  return {
    isReachable,
    isReady: (printerId) => isReachable(printerId) && !isNotReady(readings.get(printerId)?.health ?? 'ok'),
    noteAnswer(printerId, health) {
      const before = readings.get(printerId);
      readings.set(printerId, { reachable: true, health: health ?? (before?.reachable ? before.health : 'ok') });
      onAnswer(printerId);
    },
    noteSilence: (printerId) => void readings.set(printerId, { reachable: false, health: 'out_of_service' }),
  };
}
