import { isRecord } from '../../domain/json';
import type { OrderTicketPayload, TicketItem, TicketModifier } from '../../sync/gestures/kitchen/order-ticket';

// Kitchen sheets also come from the cloud, and wait in the ledger across updates of the app.

export const isOrderTicketPayload = (value: unknown): value is OrderTicketPayload =>
  isRecord(value) &&
  [value.dedupKey, value.orderId, value.firedAt].every(isText) &&
  isListOf(value.items, isTicketItem);

const isTicketItem = (value: unknown): value is TicketItem =>
  isRecord(value) &&
  isText(value.name) &&
  typeof value.quantity === 'number' &&
  (value.note === null || isText(value.note)) &&
  isListOf(value.primaryDepartmentIds, isText) &&
  isListOf(value.secondaryDepartmentIds, isText) &&
  (value.courseMarker === undefined || value.courseMarker === true) &&
  isListOf(value.modifiers, isTicketModifier);

const isTicketModifier = (value: unknown): value is TicketModifier =>
  isRecord(value) &&
  isText(value.name) &&
  typeof value.quantity === 'number' &&
  [value.primaryDepartmentIds, value.secondaryDepartmentIds].every((ids) => ids === undefined || isListOf(ids, isText));

const isText = (value: unknown): value is string => typeof value === 'string';

const isListOf = <Element>(value: unknown, isElement: (element: unknown) => element is Element): value is Element[] =>
  Array.isArray(value) && value.every(isElement);
