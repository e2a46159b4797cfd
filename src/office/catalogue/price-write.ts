import type { StoredPrice } from '../../domain/money/catalogue-price';
import { grossFromNet } from '../../domain/money/vat';

export interface PriceWriteRequest {
  /** An amount from a writer that doesn't say which side it is on. */
  legacyCents?: number;
  netCents?: number;
  grossCents?: number;
}

export type PriceWriteRule = 'price_amount_ambiguous' | 'price_is_net' | 'price_amount_required';
export type PriceWriteResult =
  | { ok: true; grossCents: number; netCents: number | null }
  | { ok: false; rule: PriceWriteRule };

/** Settles which gross and net amounts a write to the catalogue stores. */
export function resolvePriceWrite(
  request: PriceWriteRequest,
  current: StoredPrice | null,
  vatRatePercent: number,
): PriceWriteResult {
  const { legacyCents, netCents, grossCents } = request;
  const given = [legacyCents, netCents, grossCents].filter((cents) => cents !== undefined);
  if (given.length > 1) return { ok: false, rule: 'price_amount_ambiguous' };
  if (netCents !== undefined) return netPrice(netCents, vatRatePercent);
  if (grossCents !== undefined) return { ok: true, grossCents, netCents: null };

  if (current !== null && current.netCents !== null) {
    if (legacyCents !== undefined && legacyCents !== current.grossCents) return { ok: false, rule: 'price_is_net' };
    return netPrice(current.netCents, vatRatePercent);
  }
  const kept = legacyCents ?? current?.grossCents ?? null;
  return kept === null ? { ok: false, rule: 'price_amount_required' } : { ok: true, grossCents: kept, netCents: null };
}

const netPrice = (netCents: number, vatRatePercent: number): PriceWriteResult => ({
  ok: true,
  grossCents: grossFromNet(netCents, vatRatePercent),
  netCents,
});
