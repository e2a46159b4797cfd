export type TypedDigit = `${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9}` | 'backspace';

/** A device has no other keys than those on its screen. */
export const onTypedDigit =
  (_listener: (digit: TypedDigit) => void): (() => void) =>
  () => {};
