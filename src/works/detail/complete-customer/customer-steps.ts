import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { normalizeFiscalCode, validateFiscalCode } from '../../../domain/fiscal-identity/fiscal-code';
import { customerNameProblem, pecEmailProblem } from '../../../domain/fiscal-identity/fiscal-identity-form';
import { normalizeSdiRecipientCode, sdiCodeProblem } from '../../../domain/fiscal-identity/sdi-recipient';
import { normalizeVatNumber, validateVatNumber } from '../../../domain/fiscal-identity/vat-number';
import { CUSTOMER_RULE_TEXTS } from '../../../sync/refusals/customer-rule-text';

export type CustomerType = 'company' | 'person' | 'pa';
export type CustomerStep = 'type' | 'name' | 'vat' | 'fiscalCode' | 'recipient' | 'office' | 'address';

/** What is known of a customer who was written down on site. */
export type CustomerSeed = Pick<WorkCustomerItem, 'firstName' | 'lastName' | 'companyName' | 'addresses'>;

export interface CustomerTexts {
  firstName: string;
  lastName: string;
  companyName: string;
  vatNumber: string;
  fiscalCode: string;
  /** A company's recipient code, or the code of an office of the public administration. */
  sdiCode: string;
  pecEmail: string;
  street: string;
  houseNumber: string;
  postalCode: string;
  city: string;
}

export interface CustomerDraft extends CustomerTexts {
  type: CustomerType | null;
}

export function initialCustomerDraft({ firstName, lastName, companyName, addresses }: CustomerSeed): CustomerDraft {
  const [address] = addresses;
  return {
    type: null,
    firstName: firstName ?? '',
    lastName: lastName ?? '',
    companyName: companyName ?? '',
    vatNumber: '',
    fiscalCode: '',
    sdiCode: '',
    pecEmail: '',
    street: address?.street ?? '',
    houseNumber: address?.houseNumber ?? '',
    postalCode: address?.postalCode ?? '',
    city: address?.city ?? '',
  };
}

const STEPS: Record<CustomerType, readonly CustomerStep[]> = {
  company: ['type', 'name', 'vat', 'recipient', 'address'],
  person: ['type', 'name', 'fiscalCode', 'address'],
  pa: ['type', 'name', 'fiscalCode', 'office', 'address'],
};

/** The name is asked for only when the one that is known doesn't suit the type. */
export function customerSteps(type: CustomerType | null, seed: CustomerSeed): readonly CustomerStep[] {
  if (type === null) return ['type'];
  const isPerson = Boolean(seed.firstName?.trim() && seed.lastName?.trim());
  const hasDenomination = Boolean(seed.companyName?.trim());
  const isKnown = { company: isPerson || hasDenomination, person: isPerson, pa: hasDenomination };
  return STEPS[type].filter((step) => step !== 'name' || !isKnown[type]);
}

export const PA_OFFICE_CODE_LENGTH = 6;

const OFFICE_CODE = /^[A-Z\d]{6}$/;

const isBlank = (text: string) => !text.trim();

const PROBLEMS: Record<CustomerStep, (draft: CustomerDraft) => string | null> = {
  type: ({ type }) => (type ? null : 'Scegli il tipo di cliente.'),
  name: nameProblem,
  vat({ vatNumber }) {
    if (isBlank(vatNumber)) return 'Scrivi la partita IVA.';
    return validateVatNumber(normalizeVatNumber(vatNumber, 'IT')) && 'La partita IVA non è valida.';
  },
  fiscalCode({ fiscalCode }) {
    if (isBlank(fiscalCode)) return 'Scrivi il codice fiscale.';
    return validateFiscalCode(normalizeFiscalCode(fiscalCode)) && 'Il codice fiscale non è valido.';
  },
  recipient({ sdiCode, pecEmail }) {
    if (sdiCodeProblem(sdiCode, false)) return 'Il codice destinatario ha 7 caratteri.';
    return pecEmailProblem(pecEmail) && 'La PEC non sembra valida.';
  },
  office: ({ sdiCode }) =>
    OFFICE_CODE.test(normalizeSdiRecipientCode(sdiCode)) ? null : 'Il codice ufficio ha sempre 6 caratteri.',
  address: ({ street, postalCode, city }) =>
    [street, postalCode, city].some(isBlank) ? 'Compila via, CAP e città.' : null,
};

function nameProblem(draft: CustomerDraft): string | null {
  const { type, companyName, firstName, lastName } = draft;
  const names = { companyName, firstName, lastName, personDenomination: false };
  if (type === 'pa') return customerNameProblem({ ...names, kind: 'company' }) && 'Scrivi la denominazione.';
  const hasNames = !isBlank(firstName) || !isBlank(lastName);
  if (type === 'company' && !isBlank(companyName)) {
    return hasNames ? CUSTOMER_RULE_TEXTS.customer_type_conflict : null;
  }
  if (type === 'company' && !hasNames) return CUSTOMER_RULE_TEXTS.customer_type_missing;
  return customerNameProblem({ ...names, kind: 'person' }) && 'Scrivi nome e cognome.';
}

export const customerStepProblem = (step: CustomerStep, draft: CustomerDraft): string | null => PROBLEMS[step](draft);

export function firstCustomerProblem(steps: readonly CustomerStep[], draft: CustomerDraft) {
  for (const step of steps) {
    const problem = customerStepProblem(step, draft);
    if (problem) return { step, problem };
  }
  return null;
}
