import type { PromoteCustomerInput } from '../../../api/operations/works/work-customers';
import { normalizeFiscalCode } from '../../../domain/fiscal-identity/fiscal-code';
import { normalizeSdiRecipientCode } from '../../../domain/fiscal-identity/sdi-recipient';
import { normalizeVatNumber } from '../../../domain/fiscal-identity/vat-number';
import { normalizeCustomerValue } from '../../../store/customers/customer-fields';
import { customerSteps, type CustomerDraft, type CustomerSeed, type CustomerType } from './customer-steps';

type Names = Pick<PromoteCustomerInput, 'companyName' | 'firstName' | 'lastName'>;
type TaxData = Omit<PromoteCustomerInput, 'id' | keyof Names | `legal${string}`>;

const TAX_DATA: Record<CustomerType, (draft: CustomerDraft) => TaxData> = {
  company({ vatNumber, sdiCode, pecEmail }) {
    const [sdiRecipientCode, pec] = [normalizeSdiRecipientCode(sdiCode), pecEmail.trim()];
    return {
      vatNumber: normalizeVatNumber(vatNumber, 'IT'),
      ...(sdiRecipientCode && { sdiRecipientCode }),
      ...(pec && { pecEmail: pec }),
    };
  },
  person: ({ fiscalCode }) => ({ fiscalCode: normalizeFiscalCode(fiscalCode) }),
  pa: ({ fiscalCode, sdiCode }) => ({
    fiscalCode: normalizeFiscalCode(fiscalCode),
    sdiRecipientCode: normalizeSdiRecipientCode(sdiCode),
    publicAdministration: true,
  }),
};

/** All that makes an invoice possible; null while no type is chosen. */
export function customerPromoteInput(
  id: string,
  draft: CustomerDraft,
  seed: CustomerSeed,
): PromoteCustomerInput | null {
  const { type } = draft;
  return (
    type && {
      id,
      ...namesOf(type, draft, seed),
      ...TAX_DATA[type](draft),
      legalStreet: draft.street.trim(),
      legalHouseNumber: normalizeCustomerValue(draft.houseNumber),
      legalPostalCode: draft.postalCode.trim(),
      legalCity: draft.city.trim(),
    }
  );
}

/** Nobody has both a denomination and a person's name: the one that is stored and no longer fits is cleared. */
function namesOf(type: CustomerType, draft: CustomerDraft, seed: CustomerSeed): Names {
  const isAsked = customerSteps(type, seed).includes('name');
  const companyName = type === 'person' ? null : normalizeCustomerValue((isAsked ? draft : seed).companyName);
  if (companyName) {
    const hadNames = normalizeCustomerValue(seed.firstName) ?? normalizeCustomerValue(seed.lastName);
    return { ...(isAsked && { companyName }), ...(hadNames && { firstName: null, lastName: null }) };
  }
  const [firstName, lastName] = [draft.firstName, draft.lastName].map(normalizeCustomerValue);
  return {
    ...(normalizeCustomerValue(seed.companyName) && { companyName: null }),
    ...(isAsked && { firstName, lastName }),
  };
}
