import { counted } from '../../domain/counted';
import type { HubDeps } from '../../links/hub/hub-deps';
import { recentDigitalCopyFailures } from '../../print/fiscal/digital-copies/digital-copies';
import { readClockSkewMs } from '../../print/fiscal/job-age';
import { isForOperator, LEDGER_REASON_NOT_FISCAL_HUB, LEDGER_REASON_TOO_OLD } from '../../print/ledger/ledger-reasons';
import { printingTill } from '../../print/unsettled/printing-till';
import { readUnsettledJobs, type UnsettledJob } from '../../print/unsettled/unsettled-jobs';
import { unsettledLabel } from '../../print/unsettled/unsettled-label';
import { closureDueAlerts, computeHubAlerts, danger, type HubAlert, type HubAlertInput } from '../alerts/hub-alerts';
import { silentPrinters } from '../alerts/silent-printers';

/** All that somebody at this till should know of its printing, what stands still first. */
export function nowAlerts(hub: HubDeps): HubAlert[] {
  const alerts = documentAlerts(hub);
  const jobs = readUnsettledJobs(hub.db, printingTill({ db: hub.db, stack: hub }));
  // Questions are asked one by one, and a receipt that waits is told with the printers that don't answer.
  const isToldAlready = ({ id, isFiscal }: UnsettledJob) =>
    alerts.some(({ entryId, kind }) => entryId === id || (isFiscal && UNREACHABLE.includes(kind)));
  const waiting = jobs.filter((job) => job.waitsFor !== null && !isToldAlready(job));
  const trouble = hub.fiscalTrouble();
  return [
    ...(waiting.length > 0 ? [danger('waiting', waitingText(waiting))] : []),
    ...(trouble && waiting.length === 0 ? [danger('standstill', `${trouble.label}: ${trouble.text}.`)] : []),
    ...alerts,
  ];
}

const UNREACHABLE = ['fiscal_unreachable', 'rt_unreachable', 'rt_unconfirmed'];

const waitingText = (waiting: readonly UnsettledJob[]) =>
  `${unsettledLabel(waiting)}: ${counted(waiting.length, 'foglio aspetta', 'fogli aspettano')}.`;

function documentAlerts(hub: HubDeps): HubAlert[] {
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
  } satisfies Required<HubAlertInput>);
}
