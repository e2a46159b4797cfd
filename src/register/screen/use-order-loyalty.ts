import { useSyncExternalStore } from 'react';
import { onlineBlock } from '../../checkout/loyalty/online-block';
import { useCustomerLoyalty, type CustomerLoyalty } from '../../checkout/loyalty/use-customer-loyalty';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import { useTill } from '../../ui/navigation/till';
import type { RegisterPage } from './register-page';
import type { RegisterState } from './register-state';

/** The points of whoever the order in front is for. */
export interface OrderLoyalty {
  customerName: string;
  points: CustomerLoyalty;
  /** Why they buy nothing now. */
  offReason: string | null;
}

const NOT_HERE = 'Questo accesso non può usare i premi in cassa.';

/** Null while there are none to show. */
export function useOrderLoyalty(
  page: RegisterPage,
  { snapshot: { orderId, order }, hasOrder, dialog }: RegisterState,
): OrderLoyalty | null {
  const { db, engine, locationId } = useTill();
  const customerId = (hasOrder && page.can('loyalty.read') && order?.customerId) || null;
  // What they buy is only asked for while somebody looks.
  const isOpen = customerId !== null && dialog?.kind === 'info';
  const block = () => (page.can('loyalty.till') ? onlineBlock(db, orderId, engine.status().online) : NOT_HERE);
  const offReason = useSyncExternalStore(engine.subscribe, () => (isOpen ? block() : null));
  const points = useCustomerLoyalty({
    orderId,
    customerId,
    enabled: customerId !== null,
    online: engine.status().online,
    rewardsEnabled: isOpen && offReason === null,
  });
  if (customerId === null) return null;
  const customer = readCustomer(db, locationId, customerId);
  return { customerName: customer ? customerLabel(customer, 'Cliente') : 'Cliente', points, offReason };
}
