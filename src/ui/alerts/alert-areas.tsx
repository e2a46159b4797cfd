import { createContext, use, useMemo, type ComponentType, type ReactNode } from 'react';
import type { QueueSnapshot } from '../../print/device-queue/job-queue';
import type { HubEntry } from '../../print/stack/hub-entry';
import type { LocalDb } from '../../store/local-db';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import type { ManualSyncResult } from '../../sync/pull/manual-sync';
import type { AlertEntry } from './alert-entry';

/** About pre-bills that did not print. */
export interface PreBillAlert {
  label: string;
  text: string;
  /** Part of it stays until the operator has taken note. */
  acknowledge: boolean;
}

/** What a running print hub tells of its state. */
interface AlertingHub {
  db: LocalDb;
  ledger: { failed(): readonly Pick<HubEntry, 'error'>[] };
  queue: { snapshot(): Pick<QueueSnapshot, 'paused' | 'fiscal'> };
  fiscalPrinters: readonly unknown[];
}

export interface WorkAlertSummary {
  toClose: number;
  blocked: boolean;
  deadlineAt: string | null;
  timeZone: string;
  queueIssues: number;
}

export interface WorkAlertLine {
  id: string;
  label: string;
  detail: string;
  severity: AlertEntry['severity'];
  target: 'today' | 'queue';
}

export type SyncEverything = (
  db: LocalDb,
  engine: SyncEngine,
  locationId: string,
) => Promise<Pick<ManualSyncResult, 'message' | 'layout'>>;

/** What the alerts ask of the other areas of the till. */
export interface AlertAreas {
  syncEverything: SyncEverything;

  useUnregisteredCardAlert(): AlertEntry | null;

  /** About sheets and receipts that didn't simply come out. */
  useUnsettledJobsAlert(): AlertEntry | null;

  subscribePreBillAlert(listener: () => void): () => void;
  currentPreBillAlert(): PreBillAlert | null;
  acknowledgeSkippedPreBills(): void;

  /** Null where this device is no hub. */
  getHubDeps(): AlertingHub | null;
  /** Calls the listener at once, too. */
  subscribeHubService(listener: () => void): () => void;
  readClockSkewMs(db: LocalDb): number | null;

  useWorkAlertSummary(locationId: string | null): WorkAlertSummary | null;
  workAlertLines(
    summary: Pick<WorkAlertSummary, 'toClose' | 'blocked' | 'queueIssues'> & { deadlineText: string | null },
  ): readonly WorkAlertLine[];
  deadlineText(instant: string, timeZone: string): string;
  WorkQueuePanel: ComponentType<{ visible: boolean; onDismiss: () => void }>;
}

const nothing = () => null;
const neverChanges = () => () => {};

const SILENT: AlertAreas = {
  syncEverything: async () => ({ message: null, layout: null }),
  useUnregisteredCardAlert: nothing,
  useUnsettledJobsAlert: nothing,
  subscribePreBillAlert: neverChanges,
  currentPreBillAlert: nothing,
  acknowledgeSkippedPreBills: nothing,
  getHubDeps: nothing,
  subscribeHubService(listener) {
    listener();
    return () => {};
  },
  readClockSkewMs: nothing,
  useWorkAlertSummary: nothing,
  workAlertLines: () => [],
  deadlineText: () => '',
  WorkQueuePanel: nothing,
};

const Areas = createContext(SILENT);

interface AlertAreasProviderProps {
  /** Those that the till has; the others raise no alert. It must stay the same object. */
  areas: Partial<AlertAreas>;
  children: ReactNode;
}

export function AlertAreasProvider({ areas, children }: AlertAreasProviderProps) {
  const all = useMemo(() => ({ ...SILENT, ...areas }), [areas]);
  return <Areas value={all}>{children}</Areas>;
}

export const useAlertAreas = () => use(Areas);
