import type { CustomerFiscalId } from '../../../domain/fiscal-identity/receipt-customer';
import { paymentLineRenderBuckets } from '../../../domain/order-lines/receipt-groups';
import type { ReceiptWireLine } from '../../../domain/payments/allocation/receipt-line';
import type { PaymentMethod } from '../../../domain/payments/payment-vocabulary';
import type { ReceiptJobDocument } from '../../../domain/payments/receipt-job/payload';
import type { FiscalPrinterConfig } from '../printer-config';

export type FiscalPaymentKind = 'cash' | 'card' | 'check' | 'ticket' | 'invoice_to_follow' | 'multi_use_voucher';

/** What a discount takes off one department. Null: its VAT rate has none on this printer. */
interface DiscountPart {
  department: number | null;
  amountCents: number;
}

/** A receipt in the words of a fiscal printer. Texts are whole: each driver cuts them to its printer's line. */
export interface ReceiptDocument {
  operator: string;
  customerFiscalId: CustomerFiscalId | null;
  lotteryCode: string | null;
  items: { description: string; quantity: number; unitPriceCents: number; department: number }[];
  /** Off the subtotal; amounts are positive. */
  discounts: { description: string; amountCents: number; parts: DiscountPart[] }[];
  payment: { kind: FiscalPaymentKind; description: string; amountCents: number };
}

const PAYMENTS: Record<PaymentMethod, { kind: FiscalPaymentKind; description: string }> = {
  cash: { kind: 'cash', description: 'Contanti' },
  card: { kind: 'card', description: 'Carta' },
  debit: { kind: 'card', description: 'Bancomat' },
  checks: { kind: 'check', description: 'Assegno' },
  bankTransfer: { kind: 'card', description: 'Bonifico' },
  gateway: { kind: 'card', description: 'Pagamento elettronico' },
  fatturaASeguire: { kind: 'invoice_to_follow', description: 'Fattura a seguire' },
  voucher: { kind: 'ticket', description: 'Buono' },
  giftCard: { kind: 'multi_use_voucher', description: 'Gift card' },
};

export type BuiltReceiptDocument = { ok: true; document: ReceiptDocument } | { ok: false; reason: string };

/** The receipt for this very printer, whose departments stand for VAT rates. */
export function buildReceiptDocument(
  job: ReceiptJobDocument,
  { vatMapping, defaultVatRateCode }: Pick<FiscalPrinterConfig, 'vatMapping' | 'defaultVatRateCode'>,
): BuiltReceiptDocument {
  const payment = Object.hasOwn(PAYMENTS, job.method) ? PAYMENTS[job.method as PaymentMethod] : null;
  if (!payment) {
    const reason = `Metodo di pagamento «${job.method}» sconosciuto: la cassa non sa con quale tipo chiudere lo scontrino.`;
    return { ok: false, reason };
  }

  const items: ReceiptDocument['items'] = [];
  const discounts = new Map<string, Map<DiscountPart['department'], number>>();
  for (const { description, quantity, unitPriceCents, vatRate, grossCents } of groupReceiptLines(job.lines)) {
    const department = vatMapping.get(vatRate) ?? defaultVatRateCode;
    if (grossCents < 0) {
      const parts = discounts.get(description) ?? new Map<DiscountPart['department'], number>();
      discounts.set(description, parts.set(department, (parts.get(department) ?? 0) - grossCents));
      continue;
    }
    // Nothing was sold at that rate: no reason to leave a guest without a receipt.
    if (department === null && grossCents === 0) continue;
    if (department === null) {
      const reason = `L'aliquota ${percent(vatRate)} non ha un reparto su questa stampante, e non c'è un reparto di ripiego: si imposta da Dispositivi, sull'amministrazione.`;
      return { ok: false, reason };
    }
    items.push(
      unitPriceCents === null
        ? { description, quantity: 1, unitPriceCents: grossCents, department }
        : { description, quantity, unitPriceCents, department },
    );
  }

  // An empty code is none, and must not cost the customer their fiscal id.
  const lotteryCode = job.lotteryCode || null;
  return {
    ok: true,
    document: {
      operator: '1',
      // A receipt carries one or the other.
      customerFiscalId: lotteryCode === null ? (job.customerFiscalId ?? null) : null,
      lotteryCode,
      items,
      discounts: [...discounts].map(([description, byDepartment]) => {
        const parts = [...byDepartment].map(([department, amountCents]) => ({ department, amountCents }));
        return { description, amountCents: parts.reduce((sum, part) => sum + part.amountCents, 0), parts };
      }),
      payment: { ...payment, amountCents: job.amountCents },
    },
  };
}

/** What a printer makes of the lines: it multiplies by itself. */
export const printedCentsOf = ({ lines }: Pick<ReceiptJobDocument, 'lines'>): number =>
  groupReceiptLines(lines).reduce(
    (sum, { quantity, unitPriceCents, grossCents }) =>
      sum + (unitPriceCents === null || grossCents < 0 ? grossCents : quantity * unitPriceCents),
    0,
  );

/** Identical dishes as one line, each group's modifiers after its dishes. */
export function groupReceiptLines(lines: readonly ReceiptWireLine[]): ReceiptWireLine[] {
  return paymentLineRenderBuckets(lines).map((positions) => {
    const bucket = positions.map((position) => lines[position]!);
    const sum = (field: 'quantity' | 'grossCents' | 'taxableCents' | 'vatCents') =>
      bucket.reduce((total, line) => total + line[field], 0);
    return {
      ...bucket[0]!,
      quantity: sum('quantity'),
      grossCents: sum('grossCents'),
      taxableCents: sum('taxableCents'),
      vatCents: sum('vatCents'),
    };
  });
}

function percent(basisPoints: number): string {
  const decimals = basisPoints % 100;
  return `${Math.trunc(basisPoints / 100)}${decimals === 0 ? '' : `,${String(decimals).padStart(2, '0')}`}%`;
}
