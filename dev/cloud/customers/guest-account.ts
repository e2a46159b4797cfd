import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { businessOf, createLiteCustomer, customerAt } from './customer';
import type { CustomerRecord } from './records';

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
  const businessId = businessOf(context, locationId);
  const linked = account.customerIds.map((id) => state.customers.get(id)!).find((own) => own.businessId === businessId);
  const link = (customer: CustomerRecord) => {
    const others = account.customerIds.filter((id) => id !== linked?.id);
    state.guestAccounts.put({ ...account, customerIds: [...others, customer.id] });
    return customer;
  };

  if (customerId && customerId !== linked?.id) {
    const chosen = customerAt(context, locationId, customerId);
    if (linked) merge(linked, chosen, context);
    return { outcome: linked ? 'merged' : 'linked', customer: link(chosen) };
  }
  if (linked) return { outcome: 'found', customer: linked };
  const { firstName, lastName } = account;
  const customer = createLiteCustomer({ id: clock.newId(), locationId, firstName, lastName }, context);
  return { outcome: 'created', customer: link(customer) };
}

function merge(from: CustomerRecord, into: CustomerRecord, { state, nextInstant }: CloudContext): void {
  const customerId = into.id;
  for (const contact of state.contacts.where('customerId', from.id)) state.contacts.put({ ...contact, customerId });
  for (const address of state.addresses.where('customerId', from.id)) state.addresses.put({ ...address, customerId });
  for (const order of state.orders.where('customerId', from.id)) {
    state.orders.put({ ...order, customerId, updatedAt: nextInstant() });
  }
  state.customers.delete(from.id);
}
