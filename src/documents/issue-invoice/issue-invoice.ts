import { callOnce, sameUntilAnswered } from '../../api/call-once';
import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import { PosCreateWorkInvoiceDocument, type CreateWorkInvoice } from '../../api/operations/customers/invoicing';
import { documentErrorText } from '../../sync/refusals/document-error-text';
import { isNetworkFailure } from '../../sync/refusals/work-error-text';
import { Observed } from '../../platform/observed';

export const UNANSWERED =
  'Il server non ha risposto: la fattura può essere già partita. Controlla in «Fatture» prima di riprovare.';

interface Attempt {
  isRunning: boolean;
  /** Why the invoice didn't leave. */
  error: string | null;
}

/**
 * The invoice that was last asked for, by customer. It outlives the sheet: whoever closes that too early must not send a
 * second invoice, and reads what went wrong when they come back.
 */
export const invoiceAttempts = new Observed<ReadonlyMap<string, Attempt>>(new Map());

const note = (customerId: string, attempt: Attempt) =>
  invoiceAttempts.set(new Map(invoiceAttempts.get()).set(customerId, attempt));

/** The operator has read it. */
export function forgetInvoiceFailure(customerId: string): void {
  if (!invoiceAttempts.get().get(customerId)?.isRunning) note(customerId, { isRunning: false, error: null });
}

/** Answers whether the invoice was issued; null when one for the customer is still on its way. */
export async function issueInvoice(cloud: GraphqlExecutor, invoice: CreateWorkInvoice): Promise<boolean | null> {
  const { customerId } = invoice.selection;
  if (invoiceAttempts.get().get(customerId)?.isRunning) return null;
  note(customerId, { isRunning: true, error: null });
  const { command, answered } = sameUntilAnswered(JSON.stringify(invoice));
  try {
    await callOnce(cloud, PosCreateWorkInvoiceDocument, invoice, command);
    answered();
  } catch (failure) {
    if (serverAnswered(failure)) answered();
    note(customerId, { isRunning: false, error: isNetworkFailure(failure) ? UNANSWERED : documentErrorText(failure) });
    return false;
  }
  note(customerId, { isRunning: false, error: null });
  return true;
}
