/*
 * Turns the code of a guest's app account into a customer of the business that owns the location.
 * The token finds the account, and the account's list of customer ids shows whether that business
 * already has a record of the guest. From there the call returns that record, joins the account to
 * a customer picked by the caller, or makes a new lite customer from the account's name. The
 * refusals thrown here come before the first write, so a refused scan leaves the state as it was.
 */
import { businessOf } from '../at-location';
import type { CloudContext } from '../context';
import { keepOrder } from '../orders/order';
import { refusal } from '../refusal';
import { createLiteCustomer, customerAt } from './customer';
import type { CustomerRecord, GuestAccountRecord } from './records';

interface ReadAccountQr {
  locationId: string;
  token: string;
  /** The customer that the code is read for, when there is one already. */
  customerId?: string | null;
}

/** The business's record of the guest who shows their app's code, made or joined up where needed. */
export function customerFromAccountQr({ locationId, token, customerId }: ReadAccountQr, context: CloudContext) {
  const { state, clock } = context;
  const account = state.guestAccounts.get(token);
  if (!account) throw refusal('NOT_FOUND', 'account_qr_invalid');
  const businessId = businessOf(context, { locationId });
  // An account can hold customers of several businesses, so the one of this business has to be
  // picked out. Each listed id must still exist, which is why a merge rewrites the ids before it
  // deletes a customer.
  const linked = account.customerIds.map((id) => state.customers.get(id)!).find((own) => own.businessId === businessId);
  const link = (customer: CustomerRecord) =>
    void state.guestAccounts.put({ ...account, customerIds: [...account.customerIds, customer.id] });

  // Picking the customer who is already linked is no conflict: it skips this block and ends as
  // 'found'.
  if (customerId && customerId !== linked?.id) {
    const chosen = customerAt(context, locationId, customerId);
    const obstacle = obstacleTo(account, linked, chosen, context);
    if (obstacle) throw refusal('CUSTOMER_INVALID', obstacle);
    if (linked) merge(linked, chosen, context);
    else link(chosen);
    return { outcome: linked ? 'merged' : 'linked', customer: chosen };
  }
  if (linked) return { outcome: 'found', customer: linked };
  const { firstName, lastName } = account;
  // One of the two names is enough; only an account with neither is refused.
  if (!firstName && !lastName) throw refusal('CUSTOMER_INVALID', 'account_qr_name_missing');
  const customer = createLiteCustomer({ id: clock.newId(), locationId, firstName, lastName }, context);
  link(customer);
  return { outcome: 'created', customer };
}

/** Why the account and the chosen customer can't be joined. */
function obstacleTo(
  account: GuestAccountRecord,
  linked: CustomerRecord | undefined,
  chosen: CustomerRecord,
  { state }: CloudContext,
): string | null {
  if (chosen.archivedAt !== null) return linked ? 'merge_keep_archived' : 'account_qr_card_archived';
  const others = [...state.guestAccounts].filter(({ id }) => id !== account.id);
  if (others.some(({ customerIds }) => customerIds.includes(chosen.id))) return 'two_accounts';
  // A field counts only when both records have it filled in. A linked record without a VAT number
  // can therefore merge into one that has it, while two different numbers block the merge. Without
  // a linked record nothing can differ.
  const differs = (['vatNumber', 'fiscalCode'] as const).some(
    (field) => linked?.[field] && chosen[field] && linked[field] !== chosen[field],
  );
  return differs ? 'fiscal_identity_differs' : null;
}

/**
 * Points contacts, addresses, orders and account links at the customer that stays, whose own
 * fields are left as they are, then deletes the other. The delete comes last, so that what was
 * moved never points at a missing customer. An account listing [a, b] reads [a, c] after b is
 * merged into c.
 */
function merge(from: CustomerRecord, into: CustomerRecord, context: CloudContext): void {
  const { state } = context;
  const customerId = into.id;
  for (const contact of state.contacts.where('customerId', from.id)) state.contacts.put({ ...contact, customerId });
  for (const address of state.addresses.where('customerId', from.id)) state.addresses.put({ ...address, customerId });
  for (const order of state.orders.where('customerId', from.id)) keepOrder(context, { ...order, customerId });
  for (const account of state.guestAccounts) {
    const customerIds = account.customerIds.map((id) => (id === from.id ? customerId : id));
    state.guestAccounts.put({ ...account, customerIds });
  }
  state.customers.delete(from.id);
}
