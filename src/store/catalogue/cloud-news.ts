import type { LocalDb } from '../local-db';
import { SETTING_KEYS } from '../settings/setting-keys';
import { readSetting, writeSetting } from '../settings/settings';

/** Another text after each change that this till has learned from the cloud. It tells nothing of what has changed. */
export const cloudNewsMark = (db: LocalDb): string =>
  [SETTING_KEYS.catalogFingerprint, SETTING_KEYS.otherCloudNews].map((key) => readSetting(db, key) ?? '').join('|');

/**
 * Takes in what the cloud has told of. Where the catalogue is the same as before it was something else, such as what
 * somebody may do: the till's handhelds have to hear of that too.
 */
export async function takeInNews<Answer>(db: LocalDb, read: () => Promise<Answer>): Promise<Answer> {
  const before = cloudNewsMark(db);
  const answer = await read();
  if (cloudNewsMark(db) === before) {
    const told = Number(readSetting(db, SETTING_KEYS.otherCloudNews) ?? 0);
    writeSetting(db, SETTING_KEYS.otherCloudNews, String(told + 1));
  }
  return answer;
}
