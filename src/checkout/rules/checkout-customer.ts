import { receiptCustomerFiscalId } from '../../domain/fiscal-identity/receipt-customer';
import { isValidLotteryCode, normalizeLotteryCode } from '../../domain/payments/checkout/lottery-code';
import type { PaymentFormValues } from '../../domain/payments/checkout/record-payment-input';
import type { CheckoutDocument, PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { CustomerRecord } from '../../store/customers/records';
import type { WorkOrder } from '../../store/orders/work-order';

type Payer = Pick<CustomerRecord, 'isLite' | 'vatNumber' | 'fiscalCode'>;

export const initialCheckoutCustomerId = (order: Pick<WorkOrder, 'customerId'> | null): string | null =>
  order?.customerId ?? null;

export const checkoutCustomerKind = (customer: Pick<Payer, 'isLite'> | null): PaymentFormValues['customerKind'] =>
  customer && (customer.isLite ? 'lite' : 'fiscal');

const INVOICE_TO_FOLLOW_REASONS = {
  no_customer: 'Con «Fattura a seguire» serve un cliente con partita IVA o codice fiscale: sceglilo qui sopra.',
  lite: 'Con «Fattura a seguire» serve un cliente con partita IVA o codice fiscale: completa i dati fiscali di questo cliente.',
  foreign_vat_no_cf:
    'Con «Fattura a seguire» serve un cliente con partita IVA italiana o codice fiscale: questo cliente ha una partita IVA estera e nessun codice fiscale.',
  no_fiscal_data:
    'Con «Fattura a seguire» serve un cliente con partita IVA o codice fiscale: a questo cliente mancano tutti e due.',
};

export function invoiceToFollowReason(method: PaymentMethod, customer: Payer | null): string | null {
  if (method !== 'fatturaASeguire') return null;
  if (!customer) return INVOICE_TO_FOLLOW_REASONS.no_customer;
  if (customer.isLite) return INVOICE_TO_FOLLOW_REASONS.lite;
  const fiscalId = receiptCustomerFiscalId(customer);
  return fiscalId.ok ? null : INVOICE_TO_FOLLOW_REASONS[fiscalId.reason];
}

/** The cloud goes on counting money that is invoiced later as due, and the next guest would pay it again. */
export const invoiceForPartReason = (method: PaymentMethod, amountCents: number, dueCents: number): string | null =>
  method === 'fatturaASeguire' && amountCents < dueCents
    ? '«Fattura a seguire» vale per tutto quello che resta da pagare: incassa prima la parte degli altri.'
    : null;

export const RECEIPT_CUSTOMER_FOREIGN_VAT_NOTICE =
  'Impossibile includere il cliente nello scontrino: P. IVA estera e nessun codice fiscale';

export function receiptCustomerNotice(document: CheckoutDocument, customer: Payer | null): string | null {
  if (document !== 'receipt' || !customer) return null;
  const fiscalId = receiptCustomerFiscalId(customer);
  return !fiscalId.ok && fiscalId.reason === 'foreign_vat_no_cf' ? RECEIPT_CUSTOMER_FOREIGN_VAT_NOTICE : null;
}

export const lotteryCodeReason = (code: string): string | null =>
  normalizeLotteryCode(code) === '' || isValidLotteryCode(code)
    ? null
    : 'Il codice lotteria ha 8 caratteri, solo lettere e cifre: correggilo o cancellalo.';

export const lotteryCustomerNotice = (code: string, customerKind: PaymentFormValues['customerKind']): string | null =>
  customerKind === 'fiscal' && isValidLotteryCode(code)
    ? 'Con il codice lotteria il codice fiscale o la partita IVA del cliente non vanno sullo scontrino.'
    : null;
