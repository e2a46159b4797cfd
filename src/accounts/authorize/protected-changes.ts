import type { OrderItemStatus } from '../../domain/order-lines/order-item';
import type { AuthorizeRequest } from './authorize';

/** A raise and a cut alike. */
export const priceChangeIsProtected = (currentCents: number, newCents: number): boolean => currentCents !== newCents;

/** A price keyed at the till against the product's own; without one of the two there is nothing to protect. */
export const keyedPriceIsProtected = (priceCents: number, otherCents: number | null): boolean =>
  otherCents !== null && otherCents !== priceCents;

/** What the kitchen knows of can't vanish on a waiter's word alone. */
export const removalIsProtected = (status: OrderItemStatus): boolean => status !== 'new';

/** The question to whoever may, where lines need it: null when none does. */
export const approvalOf = (
  gesture: AuthorizeRequest['gesture'],
  [first, ...others]: readonly { name: string }[],
): AuthorizeRequest | null =>
  first ? { gesture, subject: others.length === 0 ? first.name : 1 + others.length } : null;
