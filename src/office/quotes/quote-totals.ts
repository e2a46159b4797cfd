import { centsForQuantity, requireCents } from '../../domain/money/cents';
import { vatFromNet } from '../../domain/money/vat';
import { compareItalian } from '../../domain/catalogue/italian-order';
import type { QuoteBillingMode, QuoteLine } from './quote';

/** All that is quoted at one rate, or without VAT for one reason. */
export interface QuoteVatBucket {
  vatRate: number;
  natura: string | null;
  netCents: number;
  vatCents: number;
}

export interface QuoteTotals {
  buckets: QuoteVatBucket[];
  netCents: number;
  vatCents: number;
  grossCents: number;
}

type PricedLine = Pick<QuoteLine, 'quantity' | 'unitNetCents' | 'vatRate' | 'natura' | 'billingMode'>;

export const quoteLineNetCents = (line: Pick<QuoteLine, 'quantity' | 'unitNetCents'>) =>
  centsForQuantity(line.quantity, line.unitNetCents);

/** Of all lines, or of those billed in one way. */
export function quoteTotals(lines: readonly PricedLine[], billingMode?: QuoteBillingMode | null): QuoteTotals {
  const buckets = bucketsOf(lines.filter((line) => !billingMode || line.billingMode === billingMode));
  const netCents = buckets.reduce((sum, bucket) => sum + bucket.netCents, 0);
  const vatCents = buckets.reduce((sum, bucket) => sum + bucket.vatCents, 0);
  const grossCents = netCents + vatCents;
  requireCents(grossCents, 'grossCents');
  return { buckets, netCents, vatCents, grossCents };
}

/** The VAT is rounded once for each bucket, as the invoice will do. */
function bucketsOf(lines: readonly PricedLine[]): QuoteVatBucket[] {
  const netBuckets = new Map<string, Omit<QuoteVatBucket, 'vatCents'>>();
  for (const line of lines) {
    const { vatRate, natura } = line;
    const key = `${vatRate} ${natura ?? ''}`;
    const bucket = netBuckets.get(key) ?? { vatRate, natura, netCents: 0 };
    netBuckets.set(key, { ...bucket, netCents: bucket.netCents + quoteLineNetCents(line) });
  }
  return [...netBuckets.values()]
    .map((bucket) => ({ ...bucket, vatCents: vatFromNet(bucket.netCents, bucket.vatRate / 100) }))
    .sort((a, b) => b.vatRate - a.vatRate || compareItalian(a.natura ?? '', b.natura ?? ''));
}
