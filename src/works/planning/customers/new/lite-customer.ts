import type { LiteCustomerInput } from '../../../../api/operations/works/work-customers';
import { normalizeCustomerValue } from '../../../../store/customers/customer-fields';
import {
  ADDRESS_PROBLEM_TEXT,
  EMPTY_ADDRESS,
  optionalAddressInput,
  type AddressDraft,
  type Checked,
} from './address-draft';

/** Somebody new, as they are typed. */
export interface LiteCustomerDraft {
  kind: 'company' | 'person';
  companyName: string;
  firstName: string;
  lastName: string;
  phone: string;
  email: string;
  address: AddressDraft;
}

export const NEW_CUSTOMER: LiteCustomerDraft = {
  kind: 'company',
  companyName: '',
  firstName: '',
  lastName: '',
  phone: '',
  email: '',
  address: EMPTY_ADDRESS,
};

export const LITE_PROBLEM_TEXT = {
  ...ADDRESS_PROBLEM_TEXT,
  company_required: 'Scrivi la ragione sociale.',
  person_required: 'Scrivi nome e cognome.',
  email_required: "Con il telefono serve anche l'email del cliente.",
  phone_required: "Con l'email serve anche il telefono del cliente.",
  email_invalid: "L'email non sembra valida.",
} as const;

export type LiteProblem = keyof typeof LITE_PROBLEM_TEXT;

/** Where in the form it is mended. */
export const LITE_PROBLEM_PART: Record<LiteProblem, 'name' | 'contact' | 'address'> = {
  company_required: 'name',
  person_required: 'name',
  email_required: 'contact',
  phone_required: 'contact',
  email_invalid: 'contact',
  address_required: 'address',
  address_partial: 'address',
};

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

export function liteCustomerInput(draft: LiteCustomerDraft): Checked<LiteCustomerInput, LiteProblem> {
  const name = nameOf(draft);
  if (typeof name === 'string') return { ok: false, problem: name };
  const [phone, email] = [draft.phone, draft.email].map(normalizeCustomerValue);
  if (phone && !email) return { ok: false, problem: 'email_required' };
  if (email && !phone) return { ok: false, problem: 'phone_required' };
  if (email && !EMAIL.test(email)) return { ok: false, problem: 'email_invalid' };
  const address = optionalAddressInput(draft.address);
  if (!address.ok) return address;
  const input: LiteCustomerInput = { ...name };
  if (address.input) input.address = address.input;
  if (phone && email) input.contact = { email, phone };
  return { ok: true, input };
}

function nameOf(
  draft: LiteCustomerDraft,
): Pick<LiteCustomerInput, 'companyName' | 'firstName' | 'lastName'> | LiteProblem {
  if (draft.kind === 'company') {
    const companyName = normalizeCustomerValue(draft.companyName);
    return companyName ? { companyName } : 'company_required';
  }
  const [firstName, lastName] = [draft.firstName, draft.lastName].map(normalizeCustomerValue);
  return firstName && lastName ? { firstName, lastName } : 'person_required';
}
