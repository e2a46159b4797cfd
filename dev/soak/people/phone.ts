import { readDeliveryZones } from '../../../src/store/catalogue/readers/places';
import { emptyCustomerFields } from '../../../src/store/customers/customer-fields';
import { doCreateLiteCustomer, type LiteCustomerIds } from '../../../src/sync/gestures/customers/lite-customer';
import { doCreateCustomer } from '../../../src/sync/gestures/customers/save-customer';
import { doSetOrderDelivery } from '../../../src/sync/gestures/fulfilment/delivery';
import { doSetOrderPickup } from '../../../src/sync/gestures/fulfilment/order-customer';
import { doCreateOrder } from '../../../src/sync/gestures/order/order-life';
import { approved, type AtTheTill, type WithOrder } from './at-the-till';
import { HOUSE } from './menu';

const DOOR = { street: 'Via Caffa', houseNumber: '8', postalCode: '16129', city: 'Genova', province: 'GE' };
const NAMES = { firstName: 'Ugo', lastName: 'Neri', companyName: null };
/** The cloud has her already, and answers with its own id for her. */
const REGULAR = { firstName: 'Giulia', lastName: 'Parodi', fiscalCode: 'PRDGLI84E52D969I' };

/** Somebody rings up. Nobody on this till knows them yet, and the cloud hears of them before it hears of their order. */
export function takeCall(at: AtTheTill): string {
  const { db, dice } = at;
  const channel = dice.oneOf(['takeaway', 'delivery'] as const);
  const orderId = doCreateOrder(db, { locationId: HOUSE, tableId: null, channel, people: 0 });
  const { customerId, addressId } = noteCaller(at, isMistyped(orderId));
  const pickup = { customerName: 'Neri', customerPhone: '347 1', scheduledAt: null };
  doSetOrderPickup(db, { orderId, locationId: HOUSE, customerId, ...pickup });
  if (channel === 'delivery') deliverTo(at, orderId, addressId);
  return orderId;
}

/** The cloud doesn't take a customer with a wrong tax number before somebody has corrected it. */
const isMistyped = (orderId: string) => orderId.at(-1)! < '8';

function noteCaller(at: AtTheTill, isWrong: boolean): Pick<LiteCustomerIds, 'customerId' | 'addressId'> {
  const { db, dice } = at;
  if (dice.falls(0.7)) {
    return doCreateLiteCustomer(db, { locationId: HOUSE, ...NAMES, phone: '347 1', address: DOOR });
  }
  const fields = { ...emptyCustomerFields(), ...REGULAR, vatNumber: isWrong ? 'IT123' : null };
  const customerId = approved(at, () => doCreateCustomer(db, { locationId: HOUSE, fields }));
  return { customerId, addressId: null };
}

function deliverTo({ db, dice }: AtTheTill, orderId: string, addressId?: string | null): void {
  const deliveryZoneId = dice.oneOf([null, ...readDeliveryZones(db, HOUSE).map(({ id }) => id)]);
  doSetOrderDelivery(db, { orderId, locationId: HOUSE, ...DOOR, addressId, notes: null, deliveryZoneId });
}

export const bringElsewhere = (at: WithOrder) => at.order.channel === 'delivery' && deliverTo(at, at.order.id);
