import { isNumber, isText, listOf, orAbsent, orNull, recordOf } from '../../domain/json-shape';
import type {
  OrderTicketPayload,
  TicketItem,
  TicketLine,
  TicketModifier,
} from '../../sync/gestures/kitchen/order-ticket';

const isTicketModifier = recordOf<TicketModifier>({
  name: isText,
  quantity: isNumber,
  primaryDepartmentIds: orAbsent(listOf(isText)),
  secondaryDepartmentIds: orAbsent(listOf(isText)),
});

const isTicketItem = recordOf<TicketItem>({
  name: isText,
  quantity: isNumber,
  note: orNull(isText),
  primaryDepartmentIds: listOf(isText),
  secondaryDepartmentIds: listOf(isText),
  courseMarker: orAbsent((value) => value === true),
  isCover: orAbsent((value) => value === true),
  modifiers: listOf(isTicketModifier),
  lines: orAbsent(listOf(recordOf<TicketLine>({ id: isText, quantity: isNumber }))),
});

const isTicket = recordOf<Pick<OrderTicketPayload, 'dedupKey' | 'firedAt' | 'items' | 'orderId'>>({
  dedupKey: isText,
  orderId: isText,
  firedAt: isText,
  items: listOf(isTicketItem),
});

/** Kitchen sheets also come from the cloud, and wait in the ledger across updates of the app. */
export const isOrderTicketPayload = (value: unknown): value is OrderTicketPayload => isTicket(value);
