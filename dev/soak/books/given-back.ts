/** What guests had back over the counter, by order. No till writes it down: whoever closes such a bill reads it there. */
const cents = new Map<string, number>();

export const giveBack = (orderId: string, amountCents: number): void => {
  cents.set(orderId, (cents.get(orderId) ?? 0) + amountCents);
};

export const givenBackFor = (orderId: string): number => cents.get(orderId) ?? 0;
