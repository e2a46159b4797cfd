import { graphqlExecutor } from '../../api/execute-graphql';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice } from '../../store/settings/session-choice';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import type { RegisterSnapshot } from './register-snapshot';

/**
 * The sum that comes with an order leaves out whose invoice follows: only its payments tell, and a button that takes the
 * whole bill asks nobody.
 */
export function learnPayments(db: LocalDb, order: RegisterSnapshot['order']): void {
  if (order?.serverUpdatedAt == null || isHandheldDevice(db)) return;
  pullOrderPayments(graphqlExecutor, db, order.locationId, order.id).catch((error: unknown) =>
    log.info('cassa: incassi del conto non riletti, valgono quelli di questa cassa', messageOf(error)),
  );
}
