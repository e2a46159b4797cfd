import { createContext, use, useMemo, type ComponentType, type ReactNode } from 'react';
import type { AlertingHub } from '../../hub/alerts/read-fiscal-alerts';
import type { PreBillAlert } from '../../print/pre-bills/pre-bill-alert';
import type { LocalDb } from '../../store/local-db';
import type { SyncEverything } from '../../sync/pull/manual-sync';
import type { AlertEntry } from '../../ui/alerts/alert-entry';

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
