import { customerKindOf } from '../../../domain/fiscal-identity/customer-problems';
import {
  CUSTOMER_FIELD_NAMES,
  normalizeCustomerFields,
  type CustomerFields,
} from '../../../store/customers/customer-fields';
import { upsertLocalCustomerFields } from '../../../store/customers/customers';
import type { CustomerRecord } from '../../../store/customers/records';
import type { LocalDb } from '../../../store/local-db';
import { updateCustomerCommand } from '../../outbox/commands/customer-commands';
import { enqueue } from '../../outbox/queue/enqueue';
import { queuedInLane } from '../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../outbox/queue/queued-command';

type SomeFields = Partial<CustomerFields>;

/**
 * What was typed for a customer whom the cloud turned out to know already: it took no notice of it, so it is told again,
 * as an edit of that customer. What has been corrected since is on its way by itself. Answers whether there was anything.
 */
export function tellTypedAgain(db: LocalDb, created: QueuedCommand, known: CustomerRecord | null, id: string): boolean {
  const { locationId, ...input } = JSON.parse(created.variables) as SomeFields & { locationId: string };
  const typed = typedFields(input);
  const corrected = correctionsUnderWay(db, id, created.id);
  const edit = Object.fromEntries(Object.entries(typed).filter(([name]) => !(name in corrected)));
  if (Object.keys(edit).length === 0) return false;

  const fields = normalizeCustomerFields({ ...known, ...typed, ...corrected });
  upsertLocalCustomerFields(db, { id, locationId, origin: 'server', kind: customerKindOf(fields), fields });
  const { occurredAt, signerUserId, signerToken } = created;
  const variables = { id, locationId, ...edit, editedAt: occurredAt };
  enqueue(db, { ...updateCustomerCommand({ variables, occurredAt }), signerUserId, signerToken });
  return true;
}

/** A company's name takes the place of a person's, and the other way round. */
function typedFields(input: SomeFields): SomeFields {
  const typed: SomeFields = {};
  for (const name of CUSTOMER_FIELD_NAMES) if (input[name]) typed[name] = input[name];
  if (typed.companyName) return { ...typed, firstName: null, lastName: null };
  return typed.firstName || typed.lastName ? { ...typed, companyName: null } : typed;
}

function correctionsUnderWay(db: LocalDb, customerId: string, exceptId: string): SomeFields {
  const edits = queuedInLane(db, customerId).filter(({ id, kind }) => id !== exceptId && kind === 'updateCustomer');
  const corrected: SomeFields = {};
  for (const { variables } of edits) {
    const edit = JSON.parse(variables) as SomeFields;
    for (const name of CUSTOMER_FIELD_NAMES) if (name in edit) corrected[name] = edit[name];
  }
  return corrected;
}
