import { useCallback } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { FieldWork } from '../../../domain/works/field-work';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { findAssetByCode, type FieldAsset } from '../store/field-assets';
import { readFieldWork, readLocationFieldWorks } from '../store/field-works';

export const useFieldWork = (workId: string | null): FieldWork | null =>
  useStored((db) => (workId === null ? null : readFieldWork(db, workId)), [workId]);

export const useLocationFieldWorks = (locationId: string): FieldWork[] =>
  useStored((db) => readLocationFieldWorks(db, locationId), [locationId]);

/** Undefined until the cloud was asked; null for somebody who isn't on the location's staff. */
export function useMyStaffMemberId(locationId: string): string | null | undefined {
  const userId = useTillAccounts().active?.userId ?? null;
  return useStored((db) => staffMemberIdOf(db, locationId, userId), [userId, locationId]);
}

export function useFindFieldAsset(locationId: string): (code: string) => FieldAsset | null {
  const { db } = useTill();
  return useCallback((code) => findAssetByCode(db, locationId, code), [db, locationId]);
}
