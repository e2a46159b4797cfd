interface Unit {
  code: string;
  symbol: string;
  /** Where one of it is called otherwise. */
  one?: string;
  decimals: number;
}

const UNITS = [
  { code: 'min', symbol: 'min', decimals: 2 },
  { code: 'h', symbol: 'h', decimals: 2 },
  { code: 'day', symbol: 'gg', decimals: 2 },
  { code: 'night', symbol: 'notti', one: 'notte', decimals: 2 },
  { code: 'week', symbol: 'sett', decimals: 2 },
  { code: 'month', symbol: 'mesi', one: 'mese', decimals: 2 },
  { code: 'year', symbol: 'anni', one: 'anno', decimals: 2 },
  { code: 'pz', symbol: 'pz', decimals: 0 },
  { code: 'pair', symbol: 'pa', decimals: 0 },
  { code: 'pack', symbol: 'cf', decimals: 0 },
  { code: 'trip', symbol: 'viaggi', one: 'viaggio', decimals: 0 },
  { code: 'm', symbol: 'm', decimals: 2 },
  { code: 'm2', symbol: 'mq', decimals: 2 },
  { code: 'm3', symbol: 'mc', decimals: 2 },
  { code: 'km', symbol: 'km', decimals: 2 },
  { code: 'ha', symbol: 'ha', decimals: 2 },
  { code: 'l', symbol: 'l', decimals: 2 },
  { code: 'g', symbol: 'g', decimals: 2 },
  { code: 'kg', symbol: 'kg', decimals: 3 },
  { code: 'q', symbol: 'q', decimals: 3 },
  { code: 't', symbol: 't', decimals: 3 },
  { code: 'kwh', symbol: 'kWh', decimals: 2 },
  { code: 'ml', symbol: 'ml', decimals: 2 },
] as const satisfies readonly Unit[];

export type Uom = (typeof UNITS)[number]['code'];

export const UOMS: readonly Uom[] = UNITS.map(({ code }) => code);

/** Millilitres are no longer offered, but older lines carry them. */
export const SELECTABLE_UOMS = UOMS.filter((code) => code !== 'ml');

const OTHER_UNIT_DECIMALS = 2;

const unitOf = (code: string | null): Unit | undefined => UNITS.find((unit) => unit.code === code);

export const uomSymbol = (code: string | null) => unitOf(code)?.symbol ?? code;

/** "viaggi", but "viaggio" for one. */
export const uomWord = (code: string | null, quantity: number) =>
  (quantity === 1 && unitOf(code)?.one) || uomSymbol(code);

export const uomQuantityDecimals = (code: string | null) => unitOf(code)?.decimals ?? OTHER_UNIT_DECIMALS;

/** Quantities are written with a decimal point; zeros at the end don't count. */
export const fitsUomDecimals = (quantity: string, code: string | null) =>
  fractionOf(quantity).length <= uomQuantityDecimals(code);

/** A quantity that was saved with more decimals than its unit allows may stay as it is. */
export const fitsUomDecimalsOrSaved = (
  quantity: string,
  code: string | null,
  savedLines: readonly { quantity: string | null; uom?: string | null }[],
) =>
  fitsUomDecimals(quantity, code) ||
  savedLines.some(
    (line) =>
      line.quantity !== null &&
      (line.uom ?? null) === code &&
      canonicalQuantity(line.quantity) === canonicalQuantity(quantity),
  );

const fractionOf = (quantity: string) => (quantity.trim().split('.')[1] ?? '').replace(/0+$/, '');

function canonicalQuantity(quantity: string): string {
  const whole = quantity
    .trim()
    .split('.')[0]!
    .replace(/^0+(?=\d)/, '');
  const fraction = fractionOf(quantity);
  return fraction ? `${whole}.${fraction}` : whole;
}
