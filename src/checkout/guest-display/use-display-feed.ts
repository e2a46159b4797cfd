import { useEffect } from 'react';
import type { CheckoutEvent } from '../../domain/guest-display/display-events';
import type { LocalDb } from '../../store/local-db';
import { readItems } from '../../store/orders/work-order-item';
import { useTill } from '../../ui/navigation/till';
import type { CheckoutView } from '../dialog/checkout-view';
import { dueToShow, toDisplayOrder } from './display-order';

type Due = Extract<CheckoutEvent, { type: 'dueChanged' }>;

function dueOf(db: LocalDb, { bill, amountCents }: Pick<CheckoutView, 'amountCents' | 'bill'>): Due | null {
  const { orderId, remainingCents, isPaid } = bill;
  // What they have paid stands there already.
  const order = isPaid ? null : toDisplayOrder(readItems(db, orderId));
  return order && { type: 'dueChanged', orderId, order, dueCents: dueToShow(amountCents, remainingCents) };
}

/** Keeps the guests up to date with what they are paying for, while the checkout is in front. */
export function useDisplayFeed(view: CheckoutView | null, tellDisplay: (event: CheckoutEvent) => void): void {
  const { db } = useTill();
  const isShown = view !== null;
  useEffect(() => (isShown ? () => tellDisplay({ type: 'checkoutClosed' }) : undefined), [isShown, tellDisplay]);
  // As a text, two readings of an order that hasn't changed are the same.
  const due = JSON.stringify(view && dueOf(db, view));
  useEffect(() => {
    const event = JSON.parse(due) as Due | null;
    if (event) tellDisplay(event);
  }, [due, tellDisplay]);
}
