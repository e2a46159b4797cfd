import type { GraphqlExecutor } from '../../../api/graphql-executor';
import { PosFloorTablesDocument, PosTableSplitParentsDocument } from '../../../api/operations/orders/floor';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../local-db';
import { houseInstant } from '../../server-clock';
import { splitParentsOf, startFloorQuestion, writeFloorTables } from '../download/floor-tables';
import { failed, type SyncResult } from '../sync-result';

export async function syncFloorTables(executor: GraphqlExecutor, db: LocalDb, locationId: string): Promise<SyncResult> {
  const isNews = startFloorQuestion(db, locationId);
  try {
    const answer = await executor.execute(PosFloorTablesDocument, { locationId });
    const { floorsWithTables, unassignedTables } = answer;
    if (floorsWithTables.length === 0 && unassignedTables.length === 0) return { status: 'refused' };

    const splitParents = await executor
      .execute(PosTableSplitParentsDocument, { locationId })
      .then(splitParentsOf)
      .catch((error: unknown) => {
        log.warn('sala: struttura dei tavoli divisi non letta', error);
        return null;
      });
    if (isNews()) writeFloorTables(db, locationId, answer, splitParents, houseInstant());
    return { status: 'applied', summary: `${floorsWithTables.length} piani` };
  } catch (error) {
    return failed(error);
  }
}
