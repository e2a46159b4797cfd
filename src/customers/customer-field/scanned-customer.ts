import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { InvoicingQrData } from '../../domain/fiscal-identity/invoicing-qr';
import { log } from '../../platform/log';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import { checkoutPickBlockOf } from '../../store/customers/invoice-block';
import type { CustomerRecord } from '../../store/customers/records';
import { findCustomerByTaxId } from '../../store/customers/search/find-by-tax-id';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import type { CustomerSeed } from '../form/customer-draft';
import { readAccountQr } from '../scanner/read-account-qr';

/** What a scanned code leads to. */
export type ScannedCustomer =
  | { kind: 'pick'; customerId: string }
  | { kind: 'form'; customer: CustomerRecord | null; seed: CustomerSeed | null }
  | { kind: 'problem'; text: string };

interface Place {
  db: LocalDb;
  locationId: string;
  /** Whom no document can name is not picked. */
  forInvoice: boolean;
}

const refused = (customer: CustomerRecord): ScannedCustomer => ({
  kind: 'problem',
  text: `${customerLabel(customer, 'Questo cliente')}: aspetta un controllo, il gestionale non l’ha accettato.`,
});

export async function customerOfCard(
  executor: GraphqlExecutor,
  { db, locationId, forInvoice }: Place,
  token: string,
): Promise<ScannedCustomer> {
  const reading = await readAccountQr(executor, db, { locationId, token });
  if (reading.kind !== 'ok') return { kind: 'problem', text: reading.text };
  const customer = await onceDiskIsWell(() => readCustomer(db, locationId, reading.customerId));
  if (customer === null) {
    return { kind: 'problem', text: 'La scheda del cliente non è arrivata sulla cassa: riprova tra poco.' };
  }
  const block = forInvoice ? checkoutPickBlockOf(customer) : null;
  if (block === 'refused') return refused(customer);
  return block === 'lite' ? { kind: 'form', customer, seed: null } : { kind: 'pick', customerId: customer.id };
}

/** The operator compares what the code says with what is stored. */
export function customerOfInvoicingData({ db, locationId, forInvoice }: Place, qr: InvoicingQrData): ScannedCustomer {
  const customer = findCustomerByTaxId(db, locationId, qr);
  log.info('clienti: QR letto', customer ? 'cliente già in elenco' : 'cliente nuovo');
  if (customer && forInvoice && checkoutPickBlockOf(customer) === 'refused') return refused(customer);
  return { kind: 'form', customer, seed: { qr } };
}
