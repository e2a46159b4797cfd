import { useMemo } from 'react';
import type { LocalDb } from '../store/local-db';
import { houseNow } from '../store/server-clock';
import { readLocationTimeZone } from '../store/settings/session-identity';
import { dayInZone } from './kit/text/days';

export interface LocationToday {
  timeZone: string;
  /** 2026-03-07 */
  today: string;
}

function readLocationToday(db: LocalDb, locationId: string): LocationToday {
  const timeZone = readLocationTimeZone(db, locationId);
  return { timeZone, today: dayInZone(houseNow(), timeZone) };
}

/** The location's date as a page opened with it: one left open past midnight keeps its day. */
export const useLocationToday = (db: LocalDb, locationId: string): LocationToday =>
  useMemo(() => readLocationToday(db, locationId), [db, locationId]);
