import type { JsonObject } from '../../../../domain/json';

/** What was paid dish by dish, or as a part, is money all the same when the dishes have changed. Null without an amount. */
export function asPlainAmount({ items: _items, splitParts: _parts, partsCovered: _covered, ...input }: JsonObject) {
  const amountCents = input.chargedAmountCents ?? input.amountCents;
  return typeof amountCents === 'number' ? { ...input, mode: 'custom', amountCents } : null;
}
