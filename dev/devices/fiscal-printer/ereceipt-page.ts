import type { ServerRtDocument } from '../../../src/api/operations/payments/receipts';
import type { FiscalPrinter } from './fiscal-printer';

const METHODS: Partial<Record<number, string>> = { 0: 'cash', 2: 'card', 3: 'ticket' };

/** What stands at a document's public address; null where none of the printers has one. */
export function ereceiptAt(
  printers: Iterable<Pick<FiscalPrinter, 'documentAt'>>,
  url: string,
): ServerRtDocument | null {
  for (const printer of printers) {
    const document = printer.documentAt(url);
    if (!document) continue;
    const { kind, zNumber, number, voidOf, at, receipt } = document;
    const { items, discounts, totalCents, payment } = receipt;
    return {
      zNumber,
      number,
      kind: kind === 'void' ? 'void' : 'sale',
      voidOf,
      items: [
        ...items.map(({ description, quantity, amountCents }) => ({ description, quantity, amountCents })),
        ...discounts.map(({ description, amountCents }) => ({ description, quantity: 1, amountCents: -amountCents })),
      ],
      totalCents,
      method: METHODS[payment.type] ?? 'other',
      issuedAt: new Date(at).toISOString(),
    };
  }
  return null;
}
