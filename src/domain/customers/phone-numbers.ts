/** The digits, after a "+" where the number starts with one; null without digits. */
export function normalizePhone(phone: string | null): string | null {
  const digits = digitsOf(phone);
  return digits && (phone!.trim().startsWith('+') ? '+' : '') + digits;
}

/**
 * The number as it is dialled within Italy. Ten digits that start with 39 are an Italian mobile number, not a prefix.
 */
export function phoneKey(phone: string | null): string | null {
  const digits = digitsOf(phone);
  return digits && (digits.replace(/^(?:0039|39(?=\d{9}))/, '') || null);
}

export function samePhone(a: string | null, b: string | null): boolean {
  const key = phoneKey(a);
  return key !== null && key === phoneKey(b);
}

const digitsOf = (phone: string | null) => phone?.replace(/\D/g, '') || null;
