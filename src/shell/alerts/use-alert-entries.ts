import type { AlertEntry } from '../../ui/alerts/alert-entry';
import { useAlertAreas } from './alert-areas';
import { useFiscalAlertEntries } from './sources/fiscal-alerts';
import { useOfflineAlertEntry } from './sources/offline-alert';
import { usePreBillAlertEntry } from './sources/pre-bill-alert';
import { useWorkAlertEntries } from './sources/work-alerts';

/** In the order in which the panel lists them. */
export function useAlertEntries(): AlertEntry[] {
  const { useUnregisteredCardAlert, useUnsettledJobsAlert } = useAlertAreas();
  return [
    useUnregisteredCardAlert(),
    useUnsettledJobsAlert(),
    usePreBillAlertEntry(),
    ...useFiscalAlertEntries(),
    useOfflineAlertEntry(),
    ...useWorkAlertEntries(),
  ].filter((entry) => entry !== null);
}
