import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { clockSkewMs, readServerContact } from '../../store/server-clock';

/** Nobody wants a sheet by itself that was asked for longer ago than this, and a receipt only if the cloud still does. */
export const DEFAULT_JOB_AGE_WINDOW_MINUTES = 120;

/**
 * Null when nobody can tell. `skewMs` is how far the device's clock is ahead of the server's: only that can make a job seem
 * older than it is.
 */
export function jobAgeMinutes(jobAt: string, now: Date, skewMs: number | null = null): number | null {
  const aheadMs = Number.isFinite(skewMs) ? Math.max(0, skewMs!) : 0;
  const ageMs = now.getTime() - aheadMs - Date.parse(jobAt);
  return Number.isNaN(ageMs) ? null : ageMs / 60_000;
}

export function isJobTooOld(
  jobAt: string,
  now: Date,
  windowMinutes = DEFAULT_JOB_AGE_WINDOW_MINUTES,
  skewMs: number | null = null,
): boolean {
  const age = jobAgeMinutes(jobAt, now, skewMs);
  return age === null || age > windowMinutes;
}

/** A document that was let into the queue once has been waiting for its printer since, and still has to come out. */
export const isFiscalJobTooOldToAdmit = (
  { jobAt, alreadyAdmitted }: { jobAt: string; alreadyAdmitted: boolean },
  now: Date,
  windowMinutes: number,
  skewMs: number | null,
): boolean => !alreadyAdmitted && isJobTooOld(jobAt, now, windowMinutes, skewMs);

export function readClockSkewMs(db: LocalDb): number | null {
  try {
    const contact = readServerContact(db);
    return contact && clockSkewMs(contact);
  } catch (error) {
    log.warn('orologio: scarto dal server non leggibile', messageOf(error));
    return null;
  }
}
