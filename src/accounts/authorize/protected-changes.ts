import type { OrderItemStatus } from '../../domain/order-lines/order-item';

/** A raise and a cut alike. */
export const priceChangeIsProtected = (currentCents: number, newCents: number): boolean => currentCents !== newCents;

/** A price keyed at the till against the product's own; without one of the two there is nothing to protect. */
export const keyedPriceIsProtected = (priceCents: number, otherCents: number | null): boolean =>
  otherCents !== null && otherCents !== priceCents;

/** What the kitchen knows of can't vanish on a waiter's word alone. */
export const removalIsProtected = (status: OrderItemStatus): boolean => status !== 'new';
