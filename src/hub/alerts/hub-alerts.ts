import { businessDayOf } from '../../domain/time/business-day';
import { houseDay, houseZone } from '../../domain/time/house-zone';
import type { Instant } from '../../domain/time/time-zone';
import { describeEntry } from '../../print/texts/describe-job';
import type { HubJob, MissingDigitalCopy, NotRecorded, RtSettingAlert } from './hub-alert-facts';
import {
  clockSkewText,
  closureDueText,
  decisionsWaitingText,
  digitalCopyMissingText,
  fiscalUnreachableAlertText,
  notFiscalHubText,
  notRecordedPendingText,
  notRecordedRefusedText,
  reportsAwaitingUserText,
  rtSettingKeptText,
  rtSettingNotAppliedText,
  rtSettingReappliedText,
  rtSettingRefusedText,
  rtSettingUnreadText,
  rtUnconfirmedText,
  rtUnreachableText,
  rtUnreachableWaitingText,
  tooOldText,
} from './hub-alert-texts';

interface FiscalQueueState {
  /** Fiscal documents that are still to be printed. */
  fiscalWaiting: number;
  /** No fiscal printer can be used. */
  fiscalUnreachable: boolean;
  queuePaused: boolean;
}

export interface HubAlertInput extends FiscalQueueState {
  now: Date;
  /** Perhaps on paper, perhaps not. */
  needsCheck: readonly HubJob[];
  /** This device's clock less the cloud's. */
  clockSkewMs?: number | null;
  /** To be printed or discarded by the operator. */
  decisions?: readonly HubJob[];
  unreachableRts?: readonly string[];
  /** Printers that may be others than before. */
  unconfirmedRts?: readonly string[];
  /** Those that will want their closure in the middle of service. */
  closuresDue?: readonly HubAlert[];
  notRecorded: readonly NotRecorded[];
  reportsAwaitingUser: number;
  tooOld: readonly HubJob[];
  /** How old a job may get before it is too old. */
  jobWindowMinutes: number;
  notFiscalHub: readonly HubJob[];
  digitalCopyMissing?: readonly MissingDigitalCopy[];
  rtSettings?: readonly RtSettingAlert[];
}

export interface HubAlert {
  kind: string;
  /** A muted one is a note. */
  tone: 'danger' | 'muted';
  text: string;
  /** The print job to be checked. */
  entryId?: string;
}

export const danger = (kind: string, text: string): HubAlert => ({ kind, tone: 'danger', text });
const muted = (kind: string, text: string): HubAlert => ({ kind, tone: 'muted', text });

/** Everything that is wrong with the fiscal side of this till, the most urgent first. */
export function computeHubAlerts(input: HubAlertInput): HubAlert[] {
  const { reportsAwaitingUser, tooOld, notFiscalHub, digitalCopyMissing = [], rtSettings = [] } = input;
  const alerts = [
    ...input.needsCheck.map((job) => ({ ...danger('needs_check', describeEntry(job, input.now)), entryId: job.id })),
    clockSkewAlert(input.clockSkewMs ?? null),
    decisionsAlert(input.decisions ?? []),
    unconfirmedAlert(input.unconfirmedRts ?? []),
    printersAlert(input, input.unreachableRts ?? []),
    ...(input.closuresDue ?? []),
    notRecordedAlert(input.notRecorded),
    reportsAwaitingUser > 0 && danger('reports_waiting_user', reportsAwaitingUserText(reportsAwaitingUser)),
    tooOld.length > 0 && danger('too_old', tooOldText(tooOld, input.jobWindowMinutes)),
    notFiscalHub.length > 0 && danger('not_fiscal_hub', notFiscalHubText(notFiscalHub)),
    digitalCopyMissing.length > 0 && danger('digital_copy_missing', digitalCopyMissingText(digitalCopyMissing)),
    ...RT_SETTINGS.map(([outcome, alert, textOf]) => {
      const found = rtSettings.filter((setting) => setting.outcome === outcome);
      return found.length > 0 && alert(`rt_setting_${outcome}`, textOf(found));
    }),
  ];
  return alerts.filter((alert) => alert !== null && alert !== false);
}

const RT_SETTINGS = [
  ['refused', danger, rtSettingRefusedText],
  ['not_applied', danger, rtSettingNotAppliedText],
  ['kept', danger, rtSettingKeptText],
  ['unread', danger, rtSettingUnreadText],
  ['reapplied', muted, rtSettingReappliedText],
] as const;

export function clockSkewAlert(skewMs: number | null): HubAlert | null {
  const text = clockSkewText(skewMs);
  return text === null ? null : danger('clock_skew', text);
}

export function decisionsAlert(waiting: readonly unknown[]): HubAlert | null {
  return waiting.length > 0 ? danger('decisions', decisionsWaitingText(waiting.length)) : null;
}

export function unconfirmedAlert(names: readonly string[]): HubAlert | null {
  return names.length > 0 ? danger('rt_unconfirmed', rtUnconfirmedText(names)) : null;
}

/** `unreachable` are their names, where anybody has asked them. */
export function fiscalUnreachableAlert(state: FiscalQueueState, unreachable: readonly string[]): HubAlert | null {
  const { fiscalWaiting, fiscalUnreachable, queuePaused } = state;
  if (queuePaused || fiscalWaiting === 0 || !fiscalUnreachable) return null;
  const text =
    unreachable.length > 0
      ? rtUnreachableWaitingText(unreachable, fiscalWaiting)
      : fiscalUnreachableAlertText(fiscalWaiting);
  return danger('fiscal_unreachable', text);
}

function printersAlert(state: FiscalQueueState, unreachable: readonly string[]): HubAlert | null {
  const nothingPrints = fiscalUnreachableAlert(state, unreachable);
  return nothingPrints ?? (unreachable.length > 0 ? danger('rt_unreachable', rtUnreachableText(unreachable)) : null);
}

function notRecordedAlert(documents: readonly NotRecorded[]): HubAlert | null {
  const refused = documents.filter(({ refusal }) => refusal !== null);
  if (refused.length > 0) return danger('not_recorded', notRecordedRefusedText(refused));
  // Those that wait for somebody are told as reports.
  const pending = documents.filter(({ awaitingUser }) => !awaitingUser);
  return pending.length > 0 ? muted('not_recorded', notRecordedPendingText(pending.length)) : null;
}

/** Past midnight the calendar shows the next day, and the house is still at work on the evening before. */
const daysOf = (instant: Instant) => `${houseDay(instant)} ${businessDayOf(instant, houseZone())}`;

interface ClosureDue {
  printerId: string;
  closureDueAt?: string | null;
}

/** Printers whose day was left open yesterday, and that stop in the middle of service today: people hear it in the morning. */
export const closureDueAlerts = (
  fiscalPrinters: readonly { id: string; name: string; enabled: boolean }[],
  readings: readonly ClosureDue[],
  now: Date,
): HubAlert[] =>
  readings.flatMap(({ printerId, closureDueAt }) => {
    const printer = fiscalPrinters.find(({ id, enabled }) => id === printerId && enabled);
    if (!printer || !closureDueAt || closureDueAt <= now.toISOString()) return [];
    return daysOf(Date.parse(closureDueAt)) === daysOf(now)
      ? danger('closure_due', closureDueText({ name: printer.name, closureDueAt }))
      : [];
  });

/** The fiscal printers that didn't answer when last asked, by name. One that was never asked isn't among them. */
export function unreachableRtNames(
  fiscalPrinters: readonly { id: string; name: string; enabled: boolean }[],
  readings: readonly { printerId: string; reachable: boolean; at: string | null }[],
): string[] {
  const silent = new Set(readings.filter(({ reachable, at }) => !reachable && at).map(({ printerId }) => printerId));
  return fiscalPrinters.filter(({ id, enabled }) => enabled && silent.has(id)).map(({ name }) => name);
}
