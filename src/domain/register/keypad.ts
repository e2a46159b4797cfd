export const KEYPAD_MODES = ['amount', 'quantity', 'percent', 'discount'] as const;
export type KeypadMode = (typeof KEYPAD_MODES)[number];

export const KEYPAD_MODE_GLYPH: Record<KeypadMode, string> = {
  amount: '€',
  quantity: '×',
  percent: '%',
  discount: '−',
};

/** Modes that the cloud can't write yet. */
export const KEYPAD_MODES_WITHOUT_A_SERVER_WRITE: readonly KeypadMode[] = [];

export const isKeypadModeAvailable = (mode: KeypadMode) => !KEYPAD_MODES_WITHOUT_A_SERVER_WRITE.includes(mode);

export type KeypadBlock =
  | 'no_write_permission'
  | 'busy'
  | 'price_edit_unavailable'
  | 'needs_line_selection'
  | 'needs_a_number'
  | 'order_already_paid';

export interface KeypadState {
  mode: KeypadMode | null;
  digits: string;
  selectionCount: number;
  disabled: boolean;
  busy: boolean;
  orderPaidCents: number | null;
}

export const KEYPAD_MAX_DIGITS = 9;
export const KEYPAD_EMPTY = '0';

/** Adds a key ("7" or "00") to the entry. A key that doesn't fit is refused whole. */
export function pushKeypadDigits(digits: string, typed: string): string {
  if (!/^\d+$/.test(typed)) return digits;
  const next = (digits + typed).replace(/^0+(?=\d)/, '');
  return next.length > KEYPAD_MAX_DIGITS ? digits : next;
}

export const popKeypadDigit = (digits: string) => (digits.length > 1 ? digits.slice(0, -1) : KEYPAD_EMPTY);

/** Reads the digits as cents: "1234" shows as "12,34". */
export function centsDigitsToAmountText(digits: string): string {
  const padded = digits.padStart(3, '0');
  return `${padded.slice(0, -2)},${padded.slice(-2)}`;
}

const ACTS_ON_LINES: readonly KeypadMode[] = ['amount', 'quantity'];
const CHANGES_THE_TOTAL: readonly KeypadMode[] = ['amount', 'percent', 'discount'];

/** Why the entry can't be applied yet. A price of 0 is fine, any other value needs a number. */
export function keypadBlockOf(keypad: KeypadState): KeypadBlock | null {
  const { mode, digits, selectionCount, disabled, busy, orderPaidCents } = keypad;
  if (mode === null) return null;
  if (disabled) return 'no_write_permission';
  if (busy) return 'busy';
  if (!isKeypadModeAvailable(mode)) return 'price_edit_unavailable';
  if (ACTS_ON_LINES.includes(mode) && selectionCount <= 0) return 'needs_line_selection';
  if (mode !== 'amount' && digits === KEYPAD_EMPTY) return 'needs_a_number';
  if (CHANGES_THE_TOTAL.includes(mode) && (orderPaidCents ?? 0) > 0) return 'order_already_paid';
  return null;
}
