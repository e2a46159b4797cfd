import type { LocalDb } from '../../store/local-db';
import type { PrintStack } from './print-stack';

/** The printing of this device. */
export interface PrintService {
  db: LocalDb;
  stack: PrintStack;
}

let running: PrintService | null = null;

/** Null where nothing prints, as on a handheld. */
export const printService = (): PrintService | null => running;

export const setPrintService = (service: PrintService | null): void => {
  running = service;
};
