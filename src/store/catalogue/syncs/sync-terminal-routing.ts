import type { GraphqlExecutor } from '../../../api/graphql-executor';
import { PosTerminalRoutingDocument } from '../../../api/operations/menu/catalogue';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../local-db';
import { houseInstant } from '../../server-clock';
import { isSavedTill } from '../../session/till-session';
import { SETTING_KEYS } from '../../settings/setting-keys';
import { writeSetting } from '../../settings/settings';
import { catalogCount, replaceCatalog } from '../catalogue-store';
import { failed, type SyncResult } from '../sync-result';

/** Learns which printer takes which kitchen department's tickets from this till. */
export async function syncTerminalRouting(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  terminalId: string,
): Promise<SyncResult> {
  try {
    const { terminalRouting } = await executor.execute(PosTerminalRoutingDocument, { locationId, terminalId });
    // Routes of the till before would count as this one's, and its kitchen tickets would go nowhere.
    if (!isSavedTill(db, { locationId, terminalId })) return { status: 'refused' };
    if (!terminalRouting) {
      const kept = catalogCount(db, 'terminalPrinterDepartment', locationId);
      log.warn(
        'catalogo: la cassa non risulta sul server, instradamento non applicato',
        `${kept} rotte locali conservate`,
      );
      return { status: 'refused' };
    }
    const rows = terminalRouting.routes.map((payload) => ({
      id: `${payload.terminalId}:${payload.printerId}:${payload.departmentId}`,
      payload,
    }));
    const syncedAt = houseInstant();
    db.transaction(() => {
      replaceCatalog(db, 'terminalPrinterDepartment', locationId, rows, syncedAt);
      writeSetting(db, SETTING_KEYS.routingSyncedAt, syncedAt);
    });
    return { status: 'applied', summary: `${rows.length} instradamenti` };
  } catch (error) {
    return failed(error);
  }
}
