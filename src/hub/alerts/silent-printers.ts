import type { QueueSnapshot } from '../../print/device-queue/job-queue';
import type { LocalDb } from '../../store/local-db';
import { unconfirmedPrinters } from '../../store/settings/printer-certificates';
import { unreachableRtNames } from './hub-alerts';

export interface HubWithPrinters {
  db: LocalDb;
  queue: { snapshot(): Pick<QueueSnapshot, 'paused' | 'fiscal'> };
  fiscalPrinters: Parameters<typeof unreachableRtNames>[0];
  printerReadings(): Parameters<typeof unreachableRtNames>[1];
}

/** Why fiscal printers say nothing. Whoever waits for an answer is no use looking for at the plug. */
export function silentPrinters({ db, queue, fiscalPrinters, printerReadings }: HubWithPrinters) {
  const { paused, fiscal } = queue.snapshot();
  const unconfirmed = unconfirmedPrinters(db, fiscalPrinters);
  const others = fiscalPrinters.filter(({ id }) => !unconfirmed.some((printer) => printer.id === id));
  const unreachableRts = unreachableRtNames(others, printerReadings());
  return {
    unconfirmedRts: unconfirmed.map(({ name }) => name),
    unreachableRts,
    fiscalWaiting: fiscal.waiting,
    fiscalUnreachable: fiscal.unreachable && (unconfirmed.length === 0 || unreachableRts.length > 0),
    queuePaused: paused,
  };
}
