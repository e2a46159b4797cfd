import type { AddressProblem } from '../../domain/fiscal-identity/customer-problems';
import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import { invoiceMissing } from '../../store/customers/customer-form';
import { invoiceBlockOf } from '../../store/customers/invoice-block';
import type { CustomerRecord } from '../../store/customers/records';

const ADDRESS_LABELS: Record<AddressProblem['field'], string> = {
  legalStreet: 'via',
  legalPostalCode: 'CAP',
  legalCity: 'città',
};

const REFUSED = 'Questo cliente aspetta un controllo: il gestionale non l’ha accettato.';

const BLOCK_TEXTS = {
  refused: () => REFUSED,
  lite: () => 'A questo cliente mancano i dati fiscali: completali qui sotto.',
  incomplete: (customer: CustomerRecord) => {
    const missing = invoiceMissing(customer).map(({ field }) => ADDRESS_LABELS[field]);
    return `Per la fattura manca l’indirizzo: ${missing.join(', ')}.`;
  },
};

/** Why the chosen customer can't get the invoice that was chosen, or null. */
export function invoiceTileReason(document: CheckoutDocument, customer: CustomerRecord | null): string | null {
  const block = document === 'invoice' && customer ? invoiceBlockOf(customer) : null;
  return block && BLOCK_TEXTS[block](customer!);
}

/** Why a document can't be chosen. A customer with gaps still can: they are filled under the customer. */
export function documentTileOffReason(
  document: CheckoutDocument,
  enabled: boolean,
  customer: CustomerRecord | null,
): string | null {
  if (!enabled) return 'Serve un cliente: sceglilo qui sotto, e la fattura si accende.';
  return document === 'invoice' && customer && invoiceBlockOf(customer) === 'refused' ? REFUSED : null;
}
