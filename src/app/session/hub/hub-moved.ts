import { useSyncExternalStore } from 'react';
import type { LocalDb } from '../../../store/local-db';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../../store/settings/settings';

const listeners = new Set<() => void>();
const announce = () => listeners.forEach((listener) => listener());

/** Another till does now what this one did for the location. The operator is told until they say that they know. */
export function noteHubMovedTo(db: LocalDb, terminalName: string): void {
  writeSetting(db, SETTING_KEYS.hubTransferredTo, terminalName);
  announce();
}

export function acknowledgeHubMoved(db: LocalDb): void {
  clearSetting(db, SETTING_KEYS.hubTransferredTo);
  announce();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The till that took the hub from this one; null once that is known. */
export function useHubMovedTo(db: LocalDb): string | null {
  const read = () => readSetting(db, SETTING_KEYS.hubTransferredTo);
  return useSyncExternalStore(subscribe, read, read);
}
