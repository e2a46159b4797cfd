/** The coins and notes the drawer takes, in cents. */
export const CASH_DENOMINATIONS = [5, 10, 20, 50, 100, 200, 500, 1000, 2000, 5000] as const;

/** Pieces received, by denomination in cents. */
export type CashCount = Readonly<Record<string, number>>;

export function sumCashReceived(count: CashCount): number {
  let cents = 0;
  for (const denomination in count) cents += Number(denomination) * count[denomination]!;
  return cents;
}

/** Negative when the guest still owes something; nothing received yet is no shortfall. */
export const computeCashChange = (dueCents: number, receivedCents: number) =>
  receivedCents > 0 ? receivedCents - dueCents : 0;
