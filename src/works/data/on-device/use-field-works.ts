import { useCallback } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { FieldWork } from '../../../domain/works/field-work';
import { daysAround } from '../../../domain/works/times/days-in-zone';
import type { LocalDb } from '../../../store/local-db';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { findAssetByCode } from '../store/field-assets';
import type { FieldAsset } from '../store/field-assets';
import {
  readFieldWork,
  readFieldWorksBetween,
  readLocationFieldWorks,
  readOverdueFieldWorks,
} from '../store/field-works';
import { readWorkBlock } from '../store/work-block';
import type { WorkBlock } from '../store/work-block';
import { useLocalDb } from './field-work-provider';
import { useDeviceRead } from './use-device-read';

export const useFieldWork = (workId: string | null): FieldWork | null =>
  useDeviceRead((db) => (workId === null ? null : readFieldWork(db, workId)), [workId], workId);

export interface TodayFieldWorks {
  /** Those that are planned to start on the day. */
  works: FieldWork[];
  overdue: FieldWork[];
}

export const useTodayFieldWorks = (locationId: string, day: string, timeZone: string): TodayFieldWorks =>
  useDeviceRead((db) => readTodayFieldWorks(db, locationId, day, timeZone), [locationId, day, timeZone]);

export function readTodayFieldWorks(db: LocalDb, locationId: string, day: string, timeZone: string): TodayFieldWorks {
  const range = daysAround(day, 0, 1, timeZone);
  return {
    works: range ? readFieldWorksBetween(db, locationId, range.from, range.to) : [],
    overdue: readOverdueFieldWorks(db, locationId),
  };
}

export const useLocationFieldWorks = (locationId: string): FieldWork[] =>
  useDeviceRead((db) => readLocationFieldWorks(db, locationId), [locationId]);

export const useWorkBlock = (locationId: string): WorkBlock | null =>
  useDeviceRead((db) => readWorkBlock(db, locationId), [locationId]);

/** Undefined until the cloud was asked; null for somebody who isn't on the location's staff. */
export function useMyStaffMemberId(locationId: string): string | null | undefined {
  const userId = useTillAccounts().active?.userId ?? null;
  return useDeviceRead((db) => staffMemberIdOf(db, locationId, userId), [userId, locationId]);
}

export function useFindFieldAsset(locationId: string): (code: string) => FieldAsset | null {
  const db = useLocalDb();
  return useCallback((code) => findAssetByCode(db, locationId, code), [db, locationId]);
}
