import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { EMITTER_HEADER, RECEIPT_PROVIDER, type LocationPart } from '../../store/catalogue/download/location-parts';
import type { LocalDb } from '../../store/local-db';

type SyncPart = (executor: GraphqlExecutor, db: LocalDb, locationId: string) => Promise<void>;

/** Reads one part without the rest of the catalogue. */
const syncing =
  <Answer>({ document, write, warning }: LocationPart<Answer>): SyncPart =>
  async (executor, db, locationId) => {
    try {
      write(db, locationId, await executor.execute(document, { locationId }));
    } catch (error) {
      log.warn(warning, error);
    }
  };

export const syncReceiptProvider = syncing(RECEIPT_PROVIDER);
export const syncEmitterHeader = syncing(EMITTER_HEADER);
