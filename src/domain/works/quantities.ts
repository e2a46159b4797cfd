import { joined } from '../joined';
import { readTyped, type TwoReadings } from './typed-number';
import { fitsUomDecimals, uomQuantityDecimals, uomWord } from './units-of-measure';

const TYPED_QUANTITY = /^\d+(\.\d{1,3})?$/;

/** As the cloud writes quantities; null when it is none above zero. */
export function parseQuantity(typed: string): string | null {
  const quantity = typed.trim().replace(',', '.');
  return TYPED_QUANTITY.test(quantity) && Number(quantity) > 0 ? quantity : null;
}

/** The same as people type it, who write thousands with a point; two readings where the unit allows both. */
export function typedQuantity(typed: string, uom: string | null): string | TwoReadings | null {
  const quantity = readTyped(typed, (decimal) => (decimal.split('.')[1] ?? '').length <= uomQuantityDecimals(uom));
  return typeof quantity === 'string' ? parseQuantity(quantity) : quantity;
}

/** A stored quantity as a technician reads it. */
export function quantityText(quantity: string | null): string {
  const value = quantity?.trim() ? Number(quantity) : Number.NaN;
  return Number.isNaN(value) ? '' : String(value).replace('.', ',');
}

const DECIMALS_TEXTS: Partial<Record<number, string>> = {
  0: 'In questa unità la quantità è un numero intero.',
  1: 'In questa unità la quantità ha al massimo 1 decimale.',
};

export const uomDecimalsText = (decimals: number): string =>
  DECIMALS_TEXTS[decimals] ?? `In questa unità la quantità ha al massimo ${decimals} decimali.`;

export const uomDecimalsProblem = (quantity: string, uom: string | null): string | null =>
  fitsUomDecimals(quantity, uom) ? null : uomDecimalsText(uomQuantityDecimals(uom));

interface CountedLine {
  quantity: string | null;
  /** As the cloud works it out. */
  resolvedQuantity: string | null;
  uom: string | null;
}

/** "2,5 m", "1 viaggio"; empty while nobody has counted. */
export function lineQuantityLabel({ quantity, resolvedQuantity, uom }: CountedLine): string {
  const counted = resolvedQuantity ?? quantity;
  const amount = quantityText(counted);
  return amount && joined(' ', amount, uomWord(uom, Number(counted)));
}
