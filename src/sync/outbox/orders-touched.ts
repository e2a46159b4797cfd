import { onePerApp } from '../../platform/app-memory';

export type OrdersTouchedListener = (orderIds: string[]) => void;

const listenersHere = onePerApp(() => new Set<OrdersTouchedListener>());

/**
 * Says that orders have changed on this till. It is said in the middle of the transaction that changes them, so
 * listeners note the ids and read the orders later.
 */
export function noteOrdersTouched(orderIds: readonly string[]): void {
  if (orderIds.length === 0) return;
  for (const listener of listenersHere()) {
    try {
      listener([...orderIds]);
    } catch {
      // Whoever only wants to know must not undo what was done.
    }
  }
}

export function subscribeOrdersTouched(listener: OrdersTouchedListener): () => void {
  const listeners = listenersHere();
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
