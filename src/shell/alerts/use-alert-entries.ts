import { printService } from '../../print/stack/print-service';
import { useUnsettledJobsAlert } from '../../print/unsettled/use-unsettled-jobs-alert';
import type { AlertEntry, AlertKind } from '../../ui/alerts/alert-entry';
import { useCardAlertEntry } from './sources/card-alert';
import { useFiscalAlertEntries } from './sources/fiscal-alerts';
import { useOfflineAlertEntry } from './sources/offline-alert';
import { useOverpaidAlertEntries } from './sources/overpaid-alerts';
import { usePreBillAlertEntry } from './sources/pre-bill-alert';
import { useTroubleAlertEntries } from './sources/trouble-alerts';
import { useWorkAlertEntries } from './sources/work-alerts';

export function useAlertEntries(): AlertEntry[] {
  // In the order in which the panel lists them.
  const alerts: Record<AlertKind, AlertEntry | null | readonly AlertEntry[]> = {
    'unregistered-card': useCardAlertEntry(),
    overpaid: useOverpaidAlertEntries(),
    trouble: useTroubleAlertEntries(),
    'unsettled-prints': useUnsettledJobsAlert(printService),
    prebill: usePreBillAlertEntry(),
    hub: useFiscalAlertEntries(),
    offline: useOfflineAlertEntry(),
    work: useWorkAlertEntries(),
  };
  return Object.values(alerts)
    .flat()
    .filter((entry) => entry !== null);
}
