import { PaymentAllocationError } from './payment-allocation-error';

/** VAT and shares are computed on plain numbers: an amount that doesn't fit one must never be rounded in silence. */
export function toSafeCents(label: string, cents: bigint): number {
  const plain = Number(cents);
  if (Number.isSafeInteger(plain)) return plain;
  throw new PaymentAllocationError(
    `${label} (${cents}) is outside the safe integer range for money math`,
    'unsafe_bigint_conversion',
  );
}
