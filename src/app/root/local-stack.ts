import { authClient, hydrateAuth, signerTokenFor } from '../../accounts/session/auth';
import { env } from '../../accounts/session/env';
import {
  activeAccount,
  purgeHiddenSessions,
  setSignedCommandsProbe,
} from '../../accounts/session/linked-accounts/till-accounts';
import { watchCloudLine } from '../../api/cloud-line';
import { executeGraphql, setGraphqlEndpoint } from '../../api/execute-graphql';
import { recoverOnBoot } from '../../card/ledger/card-tx-moves';
import { setHouseZone } from '../../domain/time/house-zone';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { documentFiles } from '../../platform/documents';
import { keyStore } from '../../platform/key-store';
import { log } from '../../platform/log';
import { prepareSqlite } from '../../platform/sqlite/index';
import { PRINT_LEDGER_MARKS } from '../../print/ledger/upload-answers';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { openTillDb } from '../../store/db/open-till';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';
import { attachServerContactRecorder } from '../../store/server-clock';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { readLocationTimeZone } from '../../store/settings/session-identity';
import { createSyncEngine, type SyncEngine } from '../../sync/engine/sync-engine';
import { hasSignedCommandsIn } from '../../sync/outbox/queue/outbox-queries';
import { setMakerReader } from '../../sync/outbox/queue/enqueue';
import { setServerOnlineReader } from '../../sync/outbox/server-online';
import { workCommandSender } from '../../works/data/send/send-work-command';

/** What every screen and service works with: one of each for the life of the process. */
export interface LocalStack {
  db: LocalDb;
  engine: SyncEngine;
}

/** Opens what the till keeps on this device, and brings back its people. Nothing here waits for the network. */
export async function openLocalStack(): Promise<LocalStack> {
  setGraphqlEndpoint(env.apiUrl, authClient);
  await Promise.all([prepareSqlite(), loadAtRestKey(keyStore)]);
  const db = openTillDb();
  followHouseZone(db);
  recoverCards(db);
  const engine = createSyncEngine(
    {
      execute: executeGraphql,
      signerToken: signerTokenFor,
      activeUserId: () => activeAccount()?.userId ?? null,
      printLedger: PRINT_LEDGER_MARKS,
      sendWork: workCommandSender(documentFiles),
    },
    db,
  );
  setMakerReader(() => activeAccount()?.userId ?? null);
  setServerOnlineReader(() => engine.status().online);
  watchCloudLine(engine.noteServerReached);
  attachServerContactRecorder(db);

  // Whoever has left the till keeps their session, out of sight, until what they signed is sent.
  setSignedCommandsProbe((userId) => hasSignedCommandsIn(db, userId));
  await hydrateAuth();
  engine.subscribe(purgeHiddenSessions);
  return { db, engine };
}

/** The clocks on every page are those of the house where the device is at work. */
function followHouseZone(db: LocalDb): void {
  const stored = new StoredRead(db);
  const read = () => setHouseZone(stored.read(() => readLocationTimeZone(db, readSelectedLocationId(db) ?? '')));
  read();
  stored.follow(read);
}

/** A till opens whatever became of its cards. Until the disk takes this, no other card can be charged. */
function recoverCards(db: LocalDb): void {
  onceDiskIsWell(() => recoverOnBoot(db)).then(
    ({ movedToUnknown }) =>
      movedToUnknown > 0 && log.info(`avvio: ${movedToUnknown} transazioni con carta da chiarire`),
    (error: unknown) => log.error('avvio: recupero delle transazioni con carta non riuscito', error),
  );
}
