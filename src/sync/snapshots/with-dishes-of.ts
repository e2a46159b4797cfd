import { type OrderItemStatus, isLive, isTopLevel } from '../../domain/order-lines/order-item';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';

const ARE_ORDERED: readonly string[] = ['standard', 'free', 'course'] satisfies OrderSnapshotItem['type'][];

const dishOf = (line: OrderSnapshotItem) => line.parentOrderItemId ?? line.id;

/** No dish comes back from the kitchen, or into the order once it was taken off. */
const isLater = (told: OrderItemStatus | undefined, status: OrderItemStatus) =>
  told === 'deleted' || (told === 'fired' && status === 'new');

/** The order with what somebody else has heard of its dishes: new ones, that the kitchen has them, that they were taken off. */
export function withDishesOf(snapshot: OrderSnapshot, told: readonly OrderSnapshotItem[]): OrderSnapshot {
  const listed = new Set(snapshot.items.map(({ id }) => id));
  const dishes = told.filter((line) => isTopLevel(line) && ARE_ORDERED.includes(line.type));
  const statuses = new Map(dishes.map(({ id, status }) => [id, status]));
  const missing = new Set(dishes.filter((dish) => !listed.has(dish.id) && isLive(dish)).map(({ id }) => id));
  const items = snapshot.items.map((line) => {
    const status = statuses.get(dishOf(line));
    return isLater(status, line.status) ? { ...line, status: status! } : line;
  });
  return { ...snapshot, items: [...items, ...told.filter((line) => missing.has(dishOf(line)))] };
}
