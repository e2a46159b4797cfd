import type { LocalDb } from '../../../store/local-db';
import { readSetting, writeSetting } from '../../../store/settings/settings';

const HUB_REALTIME_SETTING_KEY = 'hub.realtimeEnabled';

/** Whether somebody in the back office watches the hub, and wants to hear of everything at once. */
export const readHubRealtime = (db: LocalDb): boolean => readSetting(db, HUB_REALTIME_SETTING_KEY) === 'true';

export const writeHubRealtime = (db: LocalDb, isOn: boolean): void =>
  writeSetting(db, HUB_REALTIME_SETTING_KEY, String(isOn));
