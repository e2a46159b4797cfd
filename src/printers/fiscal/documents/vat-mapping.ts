import { isRecord, parseJson } from '../../../domain/json';

/** VAT rate in basis points to the printer's department. */
export type VatMapping = ReadonlyMap<number, number>;

/** Null for a text that isn't wholly usable: half a mapping would send dishes to guessed departments. */
export function parseVatMappingJson(text: string | null): VatMapping | null {
  const value = parseJson(text);
  if (!isRecord(value)) return null;
  const mapping = new Map<number, number>();
  for (const [key, department] of Object.entries(value)) {
    const rate = Number(key);
    if (!Number.isInteger(rate) || rate < 0 || !Number.isInteger(department)) return null;
    mapping.set(rate, department as number);
  }
  return mapping;
}
