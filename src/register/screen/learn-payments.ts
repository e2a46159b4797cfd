import { graphqlExecutor } from '../../api/execute-graphql';
import { messageOf } from '../../domain/message-of';
import { learnMoneyElsewhere } from '../../issues/troubles/money-elsewhere';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice } from '../../store/settings/session-choice';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import type { RegisterSnapshot } from './register-snapshot';

/**
 * A button that takes the whole bill asks nobody, so a register learns what was paid as soon as it has an order in front. The
 * sum that comes with the order leaves out whose invoice follows, and what another till's terminal may have taken.
 */
export function learnPayments(db: LocalDb, order: RegisterSnapshot['order']): void {
  if (order?.serverUpdatedAt == null) return;
  learnMoneyElsewhere(graphqlExecutor, db, order.locationId).catch((error: unknown) =>
    log.info('cassa: incassi da chiarire delle altre casse non letti', messageOf(error)),
  );
  if (isHandheldDevice(db)) return;
  pullOrderPayments(graphqlExecutor, db, order.locationId, order.id).catch((error: unknown) =>
    log.info('cassa: incassi del conto non riletti, valgono quelli di questa cassa', messageOf(error)),
  );
}
