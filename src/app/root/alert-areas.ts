import { TILL_CATALOG_DEPS } from '../../accounts/access/till-catalog-deps';
import { readClockSkewMs } from '../../print/fiscal/job-age';
import { useUnsettledJobsAlert } from '../../print/unsettled/use-unsettled-jobs-alert';
import { syncEverything } from '../../sync/pull/manual-sync';
import type { AlertAreas } from '../../ui/alerts/alert-areas';
import { printService, resumePrintJobs } from './till/print-services';

/** What the alerts in the app bar can ask. */
export const ALERT_AREAS: Partial<AlertAreas> = {
  syncEverything: (db, engine, locationId) =>
    syncEverything(db, engine, locationId, { executor: TILL_CATALOG_DEPS, resumePrintJobs }),
  getHubDeps() {
    const service = printService();
    return service && { ...service.stack, db: service.db, fiscalPrinters: service.fiscalPrinters() };
  },
  readClockSkewMs,
  useUnsettledJobsAlert: () => useUnsettledJobsAlert(printService),
};
