import { watchCloudLine } from '../../../src/api/cloud-line';
import { graphqlExecutor } from '../../../src/api/execute-graphql';
import { askTillAccount } from '../../../src/store/identity/linked-accounts';
import type { LocalDb } from '../../../src/store/local-db';
import { writeActivePermissions } from '../../../src/store/permissions/active-permissions';
import { asLocationId } from '../../../src/store/permissions/ids';
import { attachServerContactRecorder, houseInstant } from '../../../src/store/server-clock';
import { readBusinessId } from '../../../src/store/settings/session-identity';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { keepUpWithCloud, type CatchUpServices } from '../../../src/sync/line/catch-up';
import { HOUSE } from '../people/menu';

/** What an app does to know the house's time, and all that changes in the office. Answers how to end it. */
export function keepUp(
  db: LocalDb,
  engine: SyncEngine,
  services: Pick<CatchUpServices, 'hearsNews' | 'resumePrintJobs'>,
): () => void {
  async function renewRights(): Promise<void> {
    const { myPermissions } = await askTillAccount(graphqlExecutor, readBusinessId(db)!, asLocationId(HOUSE));
    writeActivePermissions(db, HOUSE, myPermissions, houseInstant());
  }
  attachServerContactRecorder(db);
  const stops = [
    watchCloudLine(engine.noteServerReached),
    keepUpWithCloud(db, engine, HOUSE, { executor: graphqlExecutor, renewRights, ...services }),
  ];
  return () => stops.forEach((stop) => stop());
}
