import { log } from '../../../platform/log';
import { carryIntoCatalogue } from '../../../store/customers/catalogue-copies';
import { markSynced } from '../../../store/customers/copy-marks';
import { readCustomer } from '../../../store/customers/customers';
import type { LocalDb } from '../../../store/local-db';
import { tillInstant } from '../../../store/till-time';
import { adoptServerCustomerId } from '../../cloud-ids/customer-id-adoption';
import { rememberCustomerRename } from '../../cloud-ids/customer-renames';
import { markDone } from '../../outbox/queue/command-moves';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { answeredId, type AnswerReading } from '../answers/accepted';
import { subjectsOf, withoutUnsent, type Subject } from './customer-subjects';
import { tellTypedAgain } from './typed-over-known';

/** For all that the till tells the cloud about customers, their contacts and their addresses. */
export const readCustomerAnswer: AnswerReading = (accepted) => {
  const { db, command } = accepted;
  const to = answeredId(accepted, 'a customer');
  const subjects = subjectsOf(command);
  const from = subjects[0]?.id;
  if (command.kind === 'createCustomer' && from !== undefined && from !== to) {
    settleUnderOtherId(db, command, from, to);
  } else {
    db.transaction(() => {
      markDone(db, command.id);
      if (subjects[0] && command.kind.startsWith('update')) carryEdit(db, command, subjects[0]);
      confirm(db, command.orderId, subjects);
    });
  }
  return 'sent';
};

/** The cloud had the customer already, and keeps its own record. */
function settleUnderOtherId(db: LocalDb, command: QueuedCommand, from: string, to: string): void {
  const { locationId } = JSON.parse(command.variables) as { locationId: string };
  db.transaction(() => {
    const known = readCustomer(db, locationId, to);
    const adoption = adoptServerCustomerId(db, from, to);
    log.info('sync: il server ha adottato il suo cliente', { from, to, adoption });
    markDone(db, command.id);
    const isPending = tellTypedAgain(db, command, known, to);
    if (adoption === 'renamed' && !isPending) confirm(db, to, [{ copy: 'customer', id: to }]);
  });
  rememberCustomerRename(from, to);
}

function carryEdit(db: LocalDb, { variables }: QueuedCommand, { copy, id }: Subject): void {
  const { locationId, ...edit } = JSON.parse(variables) as { locationId: string };
  carryIntoCatalogue(db, copy, locationId, id, edit);
}

function confirm(db: LocalDb, lane: string | null, subjects: readonly Subject[]): void {
  const at = tillInstant(db);
  for (const { copy, id } of withoutUnsent(db, lane, subjects)) markSynced(db, copy, id, at);
}
