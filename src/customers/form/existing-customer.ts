import { normalizeFiscalCode } from '../../domain/fiscal-identity/fiscal-code';
import { normalizeSdiRecipientCode } from '../../domain/fiscal-identity/sdi-recipient';
import { normalizeVatNumber, sameVatNumber, validateVatNumber } from '../../domain/fiscal-identity/vat-number';
import {
  CUSTOMER_FIELD_NAMES,
  mergeIntoExisting,
  normalizeCustomerFields,
  normalizeVatValue,
  withPrefixedVatNumber,
  type CustomerFieldName,
  type CustomerFields,
  type SomeCustomerFields,
} from '../../store/customers/customer-fields';

type Same = (a: string, b: string) => boolean;

const SAME: Partial<Record<CustomerFieldName, Same>> = {
  vatNumber: (a, b) => sameVatNumber(a, b),
  fiscalCode: (a, b) => normalizeFiscalCode(a) === normalizeFiscalCode(b),
  sdiRecipientCode: (a, b) => normalizeSdiRecipientCode(a) === normalizeSdiRecipientCode(b),
};

/** Whether the typed data would change anything about a customer who exists. What was left empty changes nothing. */
export function customerDataDiffers(existing: SomeCustomerFields, typed: SomeCustomerFields): boolean {
  const before = normalizeCustomerFields(existing);
  const after = normalizeCustomerFields(mergeIntoExisting(before, typed));
  return CUSTOMER_FIELD_NAMES.some((name) => {
    const [old, fresh] = [before[name], after[name]];
    return old === null || fresh === null ? old !== fresh : !(SAME[name] ?? Object.is)(old, fresh);
  });
}

/** The VAT number as soon as it is whole: only then is it worth looking for. */
export function completeVatToLookUp(typed: string | null): string | null {
  const value = normalizeVatValue(typed);
  const vatNumber = value && normalizeVatNumber(value, 'IT');
  return vatNumber && validateVatNumber(vatNumber) === null ? vatNumber : null;
}

export const existingCustomerWithTyped = (existing: SomeCustomerFields, typed: SomeCustomerFields): CustomerFields =>
  // Typed or stored without its country, the number found them: nobody has to add that now.
  withPrefixedVatNumber(mergeIntoExisting(normalizeCustomerFields(existing), typed));
