import { textOf } from './fiscal-identity';
import { sdiCodeProblem } from './sdi-recipient';

export const ITALIAN_POSTAL_CODE_LENGTH = 5;

export interface CustomerNameInput {
  kind: 'company' | 'person';
  /** A person whose name stands in the company's field. */
  personDenomination: boolean;
  companyName: string;
  firstName: string;
  lastName: string;
}

export type CustomerNameRule = 'company_name_required' | 'person_name_required';

export function customerNameProblem(input: CustomerNameInput): CustomerNameRule | null {
  if (input.kind === 'company' || input.personDenomination) {
    return input.companyName.trim() ? null : 'company_name_required';
  }
  return input.firstName.trim() && input.lastName.trim() ? null : 'person_name_required';
}

export function pecEmailProblem(pecEmail: string, stored?: string): 'pec_email_invalid' | null {
  const address = pecEmail.trim();
  if (address === '' || address === stored?.trim()) return null;
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(address) ? null : 'pec_email_invalid';
}

interface InvoiceRoute {
  sdiRecipientCode: string | null;
  pecEmail: string | null;
}

export type RecipientRule = 'pec_email_invalid' | 'sdi_code_invalid';

/** Where invoices shall go. Nobody says here whether the customer is a public office, so either length will do. */
export function recipientRules(customer: InvoiceRoute, stored?: InvoiceRoute | null): RecipientRule[] {
  const [code, storedCode] = [textOf(customer.sdiRecipientCode), textOf(stored?.sdiRecipientCode)];
  return [
    sdiCodeProblem(code, true, storedCode) && sdiCodeProblem(code, false, storedCode),
    pecEmailProblem(textOf(customer.pecEmail), textOf(stored?.pecEmail)),
  ].filter((rule) => rule !== null);
}
