import { Observed } from '../ui/kit/observed';

/** Who holds money, or what it has bought, that is written down nowhere yet: a restart of the app would lose it. */
export const moneyInHand = new Observed<ReadonlySet<object>>(new Set());

export function noteMoneyInHand(holder: object, isHeld: boolean): void {
  const holders = new Set(moneyInHand.get());
  if (holders.has(holder) === isHeld) return;
  if (isHeld) holders.add(holder);
  else holders.delete(holder);
  moneyInHand.set(holders);
}
