import { TILL_CATALOG_DEPS } from '../../accounts/access/till-catalog-deps';
import { readClockSkewMs } from '../../print/fiscal/job-age';
import {
  acknowledgeSkippedPreBills,
  currentPreBillAlert,
  subscribePreBillAlert,
} from '../../print/pre-bills/pre-bill-alert';
import { useUnsettledJobsAlert } from '../../print/unsettled/use-unsettled-jobs-alert';
import type { AlertAreas } from '../../shell/alerts/alert-areas';
import { syncEverything } from '../../sync/pull/manual-sync';
import { printService, resumePrintJobs } from './till/print-services';

/** What the alerts in the app bar can ask. */
export const ALERT_AREAS: Partial<AlertAreas> = {
  syncEverything: (db, engine, locationId) =>
    syncEverything(db, engine, locationId, { executor: TILL_CATALOG_DEPS, resumePrintJobs }),
  getHubDeps() {
    const service = printService();
    if (!service) return null;
    const { stack, db, fiscalPrinters } = service;
    // Until the hub has a page of its own, the alert about unsettled prints is where somebody decides about failed receipts.
    return { db, ledger: { failed: () => [] }, queue: stack.queue, fiscalPrinters: fiscalPrinters() };
  },
  readClockSkewMs,
  subscribePreBillAlert,
  currentPreBillAlert,
  acknowledgeSkippedPreBills,
  useUnsettledJobsAlert: () => useUnsettledJobsAlert(printService),
};
