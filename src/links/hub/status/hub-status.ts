/*
 * Puts together the picture of the hub that the back office sees, and publishes it on the
 * location's status topic. Each call reads queue, ledger, printers and settings afresh and keeps
 * nothing, so it can be repeated as often as the heartbeat likes. Printers are joined with their
 * last readings by id, and failures are cut to the newest few.
 */
import type { PrinterReading } from '../../../print/fiscal/printers/printer-readings';
import type { LedgerCounts } from '../../../print/ledger/ledger-reads';
import type { HubEntry } from '../../../print/stack/hub-entry';
import { hubTopics } from '../../iot/topics';
import type { HubDeps } from '../hub-deps';
import { failedReasonText } from '../../../print/texts/failed-reason-text';
import { readHubRealtime } from './hub-realtime';

const FAILED_DOCUMENTS_SHOWN = 20;

interface PrinterStatus {
  id: string;
  name: string;
  address: string;
  health: NonNullable<PrinterReading['health']>;
  reachable: boolean;
  kind: 'fiscal' | 'thermal';
  enabled: boolean;
  canRestart: boolean;
  /** Whether it keeps its Z reports, when anybody knows. */
  zReportSaving?: boolean;
}

/**
 * A ledger entry cut down to what the page shows, with the error code already turned into words.
 */
interface FailedDocument {
  kind: HubEntry['kind'];
  at: string;
  amountCents: number | null;
  reason: string;
}

/** How the location's hub is, as the back office shows it. */
export interface HubStatus {
  printers: PrinterStatus[];
  unreadablePrinters: 0;
  queue: { running: number; pending: number; paused: boolean };
  emissions: LedgerCounts & { failedDocuments?: FailedDocument[] };
  realtimeEnabled: boolean;
}

export function buildHubStatus(hub: HubDeps): HubStatus {
  const { running, pending, paused } = hub.queue.snapshot();
  // The counts cover all failures, while the list holds at most 20. With none failed the list is
  // left out, not sent empty.
  const counts = hub.ledger.counts();
  return {
    printers: printerStatuses(hub),
    unreadablePrinters: 0,
    queue: { running, pending, paused },
    emissions: { ...counts, ...(counts.failed > 0 && { failedDocuments: newestFailed(hub) }) },
    realtimeEnabled: readHubRealtime(hub.db),
  };
}

function printerStatuses({ fiscal, fiscalPrinters, printers, printerReadings }: HubDeps): PrinterStatus[] {
  // A later reading of the same printer replaces the earlier one, so the order of the readings
  // matters.
  const readings = new Map(printerReadings().map((reading) => [reading.printerId, reading]));
  // A printer nobody has read yet counts as out of service and unreachable. One that answers
  // without a known health is out of service but reachable.
  const asLastRead = (id: string) => {
    const reading = readings.get(id);
    return { health: reading?.health ?? 'out_of_service', reachable: reading?.reachable === true } as const;
  };
  return [
    ...fiscalPrinters.map(({ id, name, ip, enabled }) => {
      // Null means unknown and drops the field; false is sent, as it says that the reports aren't
      // kept.
      const zReportSaving = fiscal.zReportSaving(id);
      return {
        id,
        name,
        address: ip ?? '',
        ...asLastRead(id),
        kind: 'fiscal' as const,
        enabled,
        canRestart: fiscal.capabilities(id)?.restart === true,
        ...(zReportSaving !== null && { zReportSaving }),
      };
    }),
    ...printers.map(({ id, name, address }) => ({
      id,
      name,
      address: address ?? '',
      ...asLastRead(id),
      kind: 'thermal' as const,
      enabled: true,
      canRestart: false,
    })),
  ];
}

/**
 * Newest first, then cut, so that the oldest are the ones dropped. Times are compared as text,
 * which works as long as they share one format. Equal times keep the ledger's order.
 */
const newestFailed = ({ ledger }: HubDeps): FailedDocument[] =>
  ledger
    .failed()
    .toSorted((one, other) => (one.jobAt === other.jobAt ? 0 : one.jobAt < other.jobAt ? 1 : -1))
    .slice(0, FAILED_DOCUMENTS_SHOWN)
    .map(({ kind, jobAt, amountCents, error }) => ({ kind, at: jobAt, amountCents, reason: failedReasonText(error) }));

/**
 * Being async, it also turns an error while building the status into a rejection, which the caller
 * handles like a failed publish.
 */
export const publishHubStatus = async (hub: HubDeps): Promise<void> =>
  hub.publish(hubTopics(hub.locationId).status, buildHubStatus(hub));
