import { parseJsonRecord } from '../../../domain/json';
import type { LanPlace } from '../../../platform/discovery/discovery';
import type { LocalDb } from '../../../store/local-db';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../../store/settings/settings';

/** Where the mother till was last found. */
export function readMotherAddress(db: LocalDb): LanPlace | null {
  const { address, port } = parseJsonRecord(readSetting(db, SETTING_KEYS.motherLanAddress));
  return typeof address === 'string' && typeof port === 'number' ? { address, port } : null;
}

export const writeMotherAddress = (db: LocalDb, { address, port }: LanPlace) =>
  writeSetting(db, SETTING_KEYS.motherLanAddress, JSON.stringify({ address, port }));
