import type { QueueSnapshot } from '../../print/device-queue/job-queue';
import { isForOperator } from '../../print/ledger/ledger-reasons';
import type { HubEntry } from '../../print/stack/hub-entry';
import type { LocalDb } from '../../store/local-db';
import type { Standstill } from '../../print/texts/standstill-texts';
import {
  clockSkewAlert,
  decisionsAlert,
  fiscalUnreachableAlert,
  unreachableRtNames,
  type HubAlert,
} from './hub-alerts';

/** What a running print hub tells of its state. */
export interface AlertingHub {
  db: LocalDb;
  ledger: { failed(): readonly Pick<HubEntry, 'error'>[] };
  queue: { snapshot(): Pick<QueueSnapshot, 'paused' | 'fiscal'> };
  fiscalPrinters: Parameters<typeof unreachableRtNames>[0];
  printerReadings(): Parameters<typeof unreachableRtNames>[1];
  fiscalTrouble(): Standstill | null;
}

interface Hub {
  /** Null where this device is no hub. */
  getHubDeps(): AlertingHub | null;
  readClockSkewMs(db: LocalDb): number | null;
}

/** What the operator must know of the print hub on every page; the hub's own page tells the rest. */
export function readFiscalAlerts({ getHubDeps, readClockSkewMs }: Hub): HubAlert[] {
  const hub = getHubDeps();
  if (!hub) return [];
  const decisions = hub.ledger.failed().filter(({ error }) => isForOperator(error));
  const { paused, fiscal } = hub.queue.snapshot();
  const alerts = [
    clockSkewAlert(readClockSkewMs(hub.db)),
    decisionsAlert(decisions),
    // Without a printer of its own a hub waits for somebody else's.
    hub.fiscalPrinters.length > 0
      ? fiscalUnreachableAlert(
          { fiscalWaiting: fiscal.waiting, fiscalUnreachable: fiscal.unreachable, queuePaused: paused },
          unreachableRtNames(hub.fiscalPrinters, hub.printerReadings()),
        )
      : null,
  ];
  return alerts.filter((alert) => alert !== null);
}
