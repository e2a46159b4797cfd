/** Of an Italian number, with or without its country. */
export const italianDigitsOf = (vatNumber: string | null): string | undefined =>
  /^(?:IT)?(\d{11})$/.exec(vatNumber ?? '')?.[1];

const DOUBLED = [0, 2, 4, 6, 8, 1, 3, 5, 7, 9];

/** The last digit of an Italian number follows from the others. Those of other countries are believed. */
export function isVatNumber(vatNumber: string): boolean {
  const digits = italianDigitsOf(vatNumber);
  if (!digits) return /^(?!IT)[A-Z]{2}\w/.test(vatNumber);
  const weighed = Array.from(digits, (digit, place) => (place % 2 === 0 ? Number(digit) : DOUBLED[Number(digit)]!));
  return weighed.reduce((sum, digit) => sum + digit) % 10 === 0;
}
