/*
 * Builds the record, readings, setting and reports of one closure around the same `deps`. The
 * reports get the very record and readings that `read` and the closure step use, so they all work
 * on one state.
 */
import type { RtCounters } from '../../printers/fiscal/readings/records';
import type { RtClosureDeps } from './closure-deps';
import { createClosureReports, type ClosureReports } from './closure-reports';
import { createLocationSetting, type LocationSetting } from './closure-setting';
import { openClosureRecord, type ClosureRecord } from './closure-state';
import { createNotedReadings, type NotedReadings } from './noted-readings';

/** What the pieces of the closure share. */
export interface ClosureWorks {
  deps: RtClosureDeps;
  record: ClosureRecord;
  readings: NotedReadings;
  setting: LocationSetting;
  reports: ClosureReports;
  /** Fails when the printer doesn't answer. */
  read(rt: string): Promise<RtCounters>;
}

export function createClosureWorks(deps: RtClosureDeps): ClosureWorks {
  const record = openClosureRecord(deps.db, deps.locationId, deps.isStopped);
  const readings = createNotedReadings(deps.houseNow);
  return {
    deps,
    record,
    readings,
    setting: createLocationSetting(deps),
    reports: createClosureReports(deps, readings, record),
    // The counters are noted before the caller gets them, so what it looks up in `readings` next
    // is up to date. A failed read leaves the last note as it was.
    async read(rt) {
      const counters = await deps.readCounters(rt);
      readings.note(rt, counters);
      return counters;
    },
  };
}

export const without = (ids: readonly string[], rt: string): string[] => ids.filter((id) => id !== rt);
/**
 * Keeps the first order and drops duplicates: ['a', 'b'] with ['b', 'c'] gives ['a', 'b', 'c'].
 */
export const withAll = (ids: readonly string[], more: readonly string[]): string[] => [...new Set([...ids, ...more])];
