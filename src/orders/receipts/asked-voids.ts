import { onePerApp } from '../../platform/app-memory';
import { Observed } from '../../platform/observed';

/** The payments whose receipts somebody here has had voided, until the printer is done with that. */
export const askedVoids = onePerApp(() => new Observed<ReadonlySet<string>>(new Set()));

export const noteAskedVoid = (paymentId: string): void => {
  const asked = askedVoids();
  asked.set(new Set(asked.get()).add(paymentId));
};

export function forgetAskedVoids(paymentIds: readonly string[]): void {
  const asked = askedVoids();
  asked.set(new Set([...asked.get()].filter((id) => !paymentIds.includes(id))));
}
