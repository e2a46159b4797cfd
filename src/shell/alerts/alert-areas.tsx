import { createContext, use, type ComponentType, type ReactNode } from 'react';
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

const Areas = createContext<AlertAreas | null>(null);

interface AlertAreasProviderProps {
  /** It must stay the same object. */
  areas: AlertAreas;
  children: ReactNode;
}

export const AlertAreasProvider = ({ areas, children }: AlertAreasProviderProps) => (
  <Areas value={areas}>{children}</Areas>
);

export const useAlertAreas = (): AlertAreas => use(Areas)!;
