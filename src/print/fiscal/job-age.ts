import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { clockSkewMs, isHouseTimeSure, readServerContact } from '../../store/server-clock';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';

/** Nobody wants a sheet by itself that was asked for longer ago than this, and a receipt only if the cloud still does. */
export const DEFAULT_JOB_AGE_WINDOW_MINUTES = 120;

/** A job of which nobody can tell when it was asked for is an old one. */
export const isJobTooOld = (jobAt: string, now: Date, windowMinutes = DEFAULT_JOB_AGE_WINDOW_MINUTES): boolean =>
  !(now.getTime() - Date.parse(jobAt) <= windowMinutes * 60_000);

/** It looks old by a clock that nobody has confirmed since the start: neither printed nor given up, but asked about. */
export const isAgeUnsure = (job: Pick<PrintLedgerEntry, 'jobAt' | 'admittedAt'>, now: Date): boolean =>
  !isHouseTimeSure() && job.admittedAt === null && isJobTooOld(job.jobAt, now);

/** How far the device's clock is ahead of the cloud's, for whoever sets it. Nothing else goes by that clock. */
export function readClockSkewMs(db: LocalDb): number | null {
  try {
    const contact = readServerContact(db);
    return contact && clockSkewMs(contact);
  } catch (error) {
    log.warn('orologio: scarto dal server non leggibile', messageOf(error));
    return null;
  }
}
