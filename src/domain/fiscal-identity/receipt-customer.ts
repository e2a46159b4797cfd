export interface CustomerFiscalId {
  type: 'fiscalCode' | 'vatNumber';
  value: string;
}

export type ReceiptCustomer =
  | { ok: true; id: CustomerFiscalId }
  | { ok: false; reason: 'foreign_vat_no_cf' | 'no_fiscal_data' };

/** A fiscal printer takes Italian numbers only. */
export function receiptCustomerFiscalId(customer: {
  vatNumber?: string | null;
  fiscalCode?: string | null;
}): ReceiptCustomer {
  const vatNumber = lettersAndDigits(customer.vatNumber);
  const partitaIva = vatNumber.replace(/^IT/, '');
  if (/^\d{11}$/.test(partitaIva)) return { ok: true, id: { type: 'vatNumber', value: partitaIva } };
  const fiscalCode = lettersAndDigits(customer.fiscalCode);
  if (/^([A-Z\d]{16}|\d{11})$/.test(fiscalCode)) return { ok: true, id: { type: 'fiscalCode', value: fiscalCode } };
  return { ok: false, reason: vatNumber ? 'foreign_vat_no_cf' : 'no_fiscal_data' };
}

const lettersAndDigits = (text: string | null | undefined) => (text ?? '').replace(/[^a-z\d]/gi, '').toUpperCase();
