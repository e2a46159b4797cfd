import { parseAmountToCents } from '../../../domain/money/typed-number';

export type Checked<Value> = { ok: true; value: Value } | { ok: false; reason: string };

const good = <Value>(value: Value): Checked<Value> => ({ ok: true, value });
const bad = (reason: string): Checked<never> => ({ ok: false, reason });

export const CATALOG_COLORS = [
  '#D63F00',
  '#F2B705',
  '#118D57',
  '#00B8D9',
  '#2065D1',
  '#7635DC',
  '#B71D18',
  '#637381',
] as const;

export const checkName = (text: string): Checked<string> => (text.trim() ? good(text.trim()) : bad('Scrivi un nome'));

export function checkColor(color: string | null): Checked<string | null> {
  if (color === null) return good(null);
  const written = color.trim().toUpperCase();
  return /^#[0-9A-F]{6}$/.test(written) ? good(written) : bad('Colore non valido');
}

/** In cents. */
export function checkPrice(text: string): Checked<number> {
  if (!text.trim()) return bad('Scrivi un prezzo');
  const amount = parseAmountToCents(text);
  return amount.ok ? good(amount.cents) : bad('Prezzo non valido: scrivi un importo sopra zero, come 8,50');
}
