export type HourBlockBillingState = 'invoiced' | 'due' | 'not_yet_due';

/** Hours sold with a contract are billed when they are sold, or once they are used up. */
export function hourBlockBillingState(
  block: { invoiceId: string | null; billingTrigger: 'upfront' | 'on_exhaustion' },
  remainingHours: number | string | null,
): HourBlockBillingState {
  if (block.invoiceId) return 'invoiced';
  if (block.billingTrigger === 'upfront') return 'due';
  const hours = Number(remainingHours);
  return Number.isFinite(hours) && hours <= 0 ? 'due' : 'not_yet_due';
}
