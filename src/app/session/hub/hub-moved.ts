import type { LocalDb } from '../../../store/local-db';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../../store/settings/settings';
import { Observed, useObserved } from '../../../ui/kit/observed';

const changes = new Observed(0);
const announce = () => changes.set(changes.get() + 1);

/** Another till does now what this one did for the location. The operator is told until they say that they know. */
export function noteHubMovedTo(db: LocalDb, terminalName: string): void {
  writeSetting(db, SETTING_KEYS.hubTransferredTo, terminalName);
  announce();
}

export function acknowledgeHubMoved(db: LocalDb): void {
  clearSetting(db, SETTING_KEYS.hubTransferredTo);
  announce();
}

/** The till that took the hub from this one; null once that is known. */
export function useHubMovedTo(db: LocalDb): string | null {
  useObserved(changes);
  return readSetting(db, SETTING_KEYS.hubTransferredTo);
}
