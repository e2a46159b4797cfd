import { watchCloudLine } from '../../../src/api/cloud-line';
import { graphqlExecutor } from '../../../src/api/execute-graphql';
import { startIssueReporting, talkWithOffice } from '../../../src/issues/reporting/issue-reporting';
import { askTillAccount } from '../../../src/store/identity/linked-accounts';
import type { LocalDb } from '../../../src/store/local-db';
import { readPermissions, writeActivePermissions } from '../../../src/store/permissions/active-permissions';
import { asLocationId } from '../../../src/store/permissions/ids';
import { attachServerContactRecorder, houseInstant } from '../../../src/store/server-clock';
import { readBusinessId } from '../../../src/store/settings/session-identity';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { keepUpWithCloud, type CatchUpServices } from '../../../src/sync/line/catch-up';
import { HOUSE } from '../people/menu';

/** What an app does to know the house's time, and all that changes in the office or goes wrong elsewhere. Answers how to end it. */
export function keepUp(
  db: LocalDb,
  engine: SyncEngine,
  services: Pick<CatchUpServices, 'hearsNews' | 'resumePrintJobs'>,
): () => void {
  async function renewRights(): Promise<boolean> {
    const { myPermissions } = await askTillAccount(graphqlExecutor, readBusinessId(db)!, asLocationId(HOUSE));
    const held = new Set(readPermissions(db, HOUSE));
    writeActivePermissions(db, HOUSE, myPermissions, houseInstant());
    return myPermissions.length !== held.size || !myPermissions.every((key) => held.has(key));
  }
  attachServerContactRecorder(db);
  const stops = [
    watchCloudLine(engine.noteServerReached),
    keepUpWithCloud(db, engine, HOUSE, { executor: graphqlExecutor, renewRights, ...services }),
    startIssueReporting({ report: () => talkWithOffice(graphqlExecutor, db, engine), onForeground: () => () => {} }),
  ];
  return () => stops.forEach((stop) => stop());
}
