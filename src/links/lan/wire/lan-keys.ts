import { isRecord, parseJsonList } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../../store/settings/settings';
import { fromBase64 } from './base64-bytes';

/** Who has one of the location's keys is one of its devices. Never log the secret. */
export interface LanKey {
  /** Names the key on the wire. */
  id: string;
  /** Standard base64. */
  secret: string;
}

export const LAN_KEYS_REFRESH_MS = 15 * 60_000;
const KEY_BYTES = 32;

/** Null for a key that nothing can be signed with. */
export function secretBytesOf({ secret }: LanKey): Uint8Array | null {
  const bytes = fromBase64(secret);
  return bytes?.length === KEY_BYTES ? bytes : null;
}

export const usableLanKeys = (keys: readonly LanKey[]): LanKey[] => keys.filter((key) => secretBytesOf(key) !== null);

export const readLanKeys = (db: LocalDb): LanKey[] =>
  parseJsonList(readSetting(db, SETTING_KEYS.lanKeys)).flatMap((key) =>
    isRecord(key) && typeof key.id === 'string' && typeof key.secret === 'string'
      ? [{ id: key.id, secret: key.secret }]
      : [],
  );

/** Never rejects: without news the keys that are there go on. */
export async function refreshLanKeys(
  db: LocalDb,
  fetch: () => Promise<readonly LanKey[] | null>,
  isStillWanted: () => boolean,
): Promise<void> {
  try {
    const keys = await fetch();
    if (keys === null || !isStillWanted()) return;
    writeSetting(db, SETTING_KEYS.lanKeys, JSON.stringify(keys.map(({ id, secret }) => ({ id, secret }))));
  } catch (error) {
    log.info('lan: chiavi della rete locale non aggiornate', { error: messageOf(error) });
  }
}
