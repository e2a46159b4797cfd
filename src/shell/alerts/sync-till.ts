import { TILL_CATALOG_DEPS } from '../../accounts/access/till-catalog-deps';
import { resumePrintJobs } from '../../links/hub/resume-print-jobs';
import { syncEverything, type SyncEverything } from '../../sync/pull/manual-sync';

/** Sends and reads everything now, because somebody asked for it. */
export const syncTill: SyncEverything = (db, engine, locationId) =>
  syncEverything(db, engine, locationId, { executor: TILL_CATALOG_DEPS, resumePrintJobs });
