import { pecEmailProblem } from '../../domain/fiscal-identity/fiscal-identity-form';
import { newId } from '../../platform/random/new-id';
import { normalizeCustomerValue } from '../../store/customers/customer-fields';
import { readContactsOfCustomer } from '../../store/customers/contacts';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { createContactCommand } from '../../sync/outbox/commands/customer-commands';
import { enqueue } from '../../sync/outbox/queue/enqueue';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';

/** A mistyped address would be refused, and hold back the customer's payments until somebody sees to it. */
export const invoiceEmailProblem = (email: string): string | null =>
  pecEmailProblem(email) && "L'email non sembra valida.";

/** Sends the customer's invoices to one more address, unless they go there already. */
export function addInvoiceEmail(db: LocalDb, locationId: string, customerId: string, typed: string | undefined): void {
  const email = normalizeCustomerValue(typed);
  if (email === null || receivesInvoices(db, locationId, customerId, email)) return;
  const recipient = { id: newId(), customerId, locationId, email, receivesInvoices: true, receivesReports: false };
  enqueue(db, createContactCommand({ variables: recipient, occurredAt: houseInstant() }));
}

function receivesInvoices(db: LocalDb, locationId: string, customerId: string, email: string): boolean {
  const onTheirWay = queuedInLane(db, customerId)
    .filter(({ kind }) => kind === 'createContact')
    .map(({ variables }) => JSON.parse(variables) as { email?: string; receivesInvoices?: boolean });
  const wanted = email.toLowerCase();
  return [...readContactsOfCustomer(db, locationId, customerId), ...onTheirWay].some(
    (contact) => contact.receivesInvoices && contact.email?.trim().toLowerCase() === wanted,
  );
}
