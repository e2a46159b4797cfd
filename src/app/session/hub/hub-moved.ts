import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import type { LocalDb } from '../../../store/local-db';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../../store/settings/settings';
import { useStored } from '../../../ui/use-stored';

/** Another till does now what this one did for the location. The operator is told until they say that they know. */
export const noteHubMovedTo = (db: LocalDb, terminalName: string): void =>
  void onceDiskIsWell(() => writeSetting(db, SETTING_KEYS.hubTransferredTo, terminalName));

export const acknowledgeHubMoved = (db: LocalDb): void => clearSetting(db, SETTING_KEYS.hubTransferredTo);

/** The till that took the hub from this one; null once that is known. */
export const useHubMovedTo = (): string | null => useStored((db) => readSetting(db, SETTING_KEYS.hubTransferredTo));
