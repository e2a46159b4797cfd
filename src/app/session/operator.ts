import { operatorDisplayName } from '../../accounts/bar/operator-display-name';
import { activeAccount } from '../../accounts/session/linked-accounts/till-accounts';
import { executeGraphql } from '../../api/execute-graphql';
import { MeDocument } from '../../api/operations/tills/identity';
import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import type { UserId } from '../../store/permissions/ids';
import { readPersonId, writeOperatorName, writePersonId } from '../../store/settings/operator';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../store/settings/settings';

const RETRY_MS = 30_000;

/** Asks the cloud who is at work, for the name on the screens and for the user id that signs what a handheld sends. */
export async function refreshOperatorName(db: LocalDb): Promise<void> {
  const asked = activeAccount()?.userId;
  try {
    const { me } = await executeGraphql(MeDocument);
    await onceDiskIsWell(() => {
      // Somebody else has taken over meanwhile, and must not sign with this one's id.
      if (activeAccount()?.userId !== asked) return;
      db.transaction(() => {
        writeOperatorName(db, operatorDisplayName(me));
        writeSetting(db, SETTING_KEYS.operatorUserId, me.id);
        if (asked) writePersonId(db, asked, me.id);
      });
    });
  } catch (error) {
    log.info('sessione: nome dell’operatore non aggiornato', error);
  }
}

/**
 * Another account is at work from now on. What the device knows of it holds at once, so that a handheld without the cloud
 * goes on sending to its mother till; what it doesn't know is asked for until it is known.
 */
export async function changeOperator(db: LocalDb, userId: UserId): Promise<void> {
  const isAtWork = () => activeAccount()?.userId === userId;
  const recall = () => {
    if (!isAtWork()) return;
    db.transaction(() => {
      const known = readPersonId(db, userId);
      writeOperatorName(db, activeAccount()?.displayName || null);
      if (known === null) clearSetting(db, SETTING_KEYS.operatorUserId);
      else writeSetting(db, SETTING_KEYS.operatorUserId, known);
    });
  };
  await onceDiskIsWell(recall);

  await refreshOperatorName(db);
  const isUnknown = () => onceDiskIsWell(() => readSetting(db, SETTING_KEYS.operatorUserId) === null);
  while (isAtWork() && (await isUnknown())) {
    await pause(RETRY_MS);
    if (isAtWork()) await refreshOperatorName(db);
  }
}
