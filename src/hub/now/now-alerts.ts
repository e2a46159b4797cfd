import type { HubDeps } from '../../links/hub/hub-deps';
import { recentDigitalCopyFailures } from '../../print/fiscal/digital-copies/digital-copies';
import { readClockSkewMs } from '../../print/fiscal/job-age';
import { isForOperator, LEDGER_REASON_NOT_FISCAL_HUB, LEDGER_REASON_TOO_OLD } from '../../print/ledger/ledger-reasons';
import { closureDueAlerts, computeHubAlerts, type HubAlert } from '../alerts/hub-alerts';
import { silentPrinters } from '../alerts/silent-printers';

/** All that somebody at this till should know of its printing. */
export function nowAlerts(hub: HubDeps): HubAlert[] {
  const { db, ledger, jobWindowMinutes, fiscalPrinters } = hub;
  const failed = ledger.failed();
  const failedWith = (reason: string) => failed.filter(({ error }) => error === reason);
  const now = hub.now();
  const inUse = new Set(fiscalPrinters.filter(({ enabled }) => enabled).map(({ id }) => id));
  return computeHubAlerts({
    now,
    needsCheck: ledger.needsCheck(),
    notRecorded: ledger.notRecorded(),
    reportsAwaitingUser: ledger.reportsAwaitingUser(),
    tooOld: failedWith(LEDGER_REASON_TOO_OLD),
    notFiscalHub: failedWith(LEDGER_REASON_NOT_FISCAL_HUB),
    ...silentPrinters(hub),
    jobWindowMinutes,
    decisions: failed.filter(({ error }) => isForOperator(error)),
    clockSkewMs: readClockSkewMs(db),
    // Nobody looks again at a printer that was replaced or left to another till.
    rtSettings: hub.rtSettingAlerts().filter(({ printerId }) => inUse.has(printerId)),
    digitalCopyMissing: recentDigitalCopyFailures(db, now),
    closuresDue: closureDueAlerts(fiscalPrinters, hub.printerReadings(), now),
  });
}
