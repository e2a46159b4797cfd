import { TILL_CATALOG_DEPS } from '../../accounts/access/till-catalog-deps';
import { useUnregisteredCardAlert } from '../../card/alerts/use-unregistered-card-alert';
import { recordUnregisteredCard } from '../../checkout/card/record-unregistered-card';
import { createCheckoutServices } from '../../checkout/services/checkout-services';
import { hubService } from '../../links/hub/hub';
import { readClockSkewMs } from '../../print/fiscal/job-age';
import {
  acknowledgeSkippedPreBills,
  currentPreBillAlert,
  subscribePreBillAlert,
} from '../../print/pre-bills/pre-bill-alert';
import { useUnsettledJobsAlert } from '../../print/unsettled/use-unsettled-jobs-alert';
import type { AlertAreas } from '../../shell/alerts/alert-areas';
import { syncEverything } from '../../sync/pull/manual-sync';
import { useShell } from '../../ui/navigation/shell';
import { useTill } from '../../ui/navigation/till';
import { useWorkAlertSummary } from '../../works/data/on-device/work-alert-summary';
import { WorkQueuePanel } from '../../works/data/queue/work-queue-panel';
import { workAlertLines } from '../../works/data/queue/work-alert-lines';
import { deadlineText } from '../../works/data/today/deadline-text';
import { printService, resumePrintJobs } from './till/print-services';

/** What the alerts in the app bar can ask. */
export const ALERT_AREAS: AlertAreas = {
  syncEverything: (db, engine, locationId) =>
    syncEverything(db, engine, locationId, { executor: TILL_CATALOG_DEPS, resumePrintJobs }),
  getHubDeps: hubService.getHubDeps,
  subscribeHubService: hubService.subscribeHubService,
  readClockSkewMs,
  useWorkAlertSummary,
  workAlertLines,
  deadlineText,
  WorkQueuePanel,
  subscribePreBillAlert,
  currentPreBillAlert,
  acknowledgeSkippedPreBills,
  useUnsettledJobsAlert: () => useUnsettledJobsAlert(printService),
  useUnregisteredCardAlert() {
    const { db, engine } = useTill();
    const { locationId } = useShell();
    const record = (txId: string) => {
      const { online } = engine.status();
      return recordUnregisteredCard(db, createCheckoutServices({ db, locationId, online }), locationId, txId);
    };
    return useUnregisteredCardAlert({ db, engine, locationId, record });
  },
};
