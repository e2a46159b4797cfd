import { customerKindOf } from '../../domain/fiscal-identity/customer-problems';
import { recipientRules } from '../../domain/fiscal-identity/fiscal-identity-form';
import { type CustomerFieldName, withPrefixedVatNumber } from '../../store/customers/customer-fields';
import { invoiceMissing, missingCustomerFields } from '../../store/customers/customer-form';
import type { FormNotice } from '../company-data/company-data';
import { invoiceEmailProblem } from '../saving/invoice-email';
import { hasNews, isTouched, type CustomerDraft } from './customer-draft';
import { describeProblem } from './customer-problem-texts';

export interface FormBanner {
  tone: FormNotice['tone'] | 'info';
  text: string;
}

export interface CustomerFormView {
  title: string;
  saveLabel: string;
  /** Why the customer can't be saved as they stand. */
  missing: string | null;
  wrongFields: ReadonlySet<CustomerFieldName>;
  emailIsWrong: boolean;
  banners: readonly FormBanner[];
}

const DEMOTED =
  "Senza partita IVA né codice fiscale il cliente torna nominativo: niente scontrino parlante né fattura. Se ha già fatture o pagamenti, resterà com'era.";
const NO_ADDRESS = 'Senza indirizzo si può fare lo scontrino parlante, non la fattura.';

/** The cloud would refuse the customer, and their payments would wait for them. */
const NOT_ALLOWED = 'Con questo accesso i clienti non si creano e non si modificano dalla cassa.';

interface FormSurroundings {
  /** Whether the operator may create and correct customers. */
  mayWrite: boolean;
  /** Why the cloud didn't take the customer as they are. */
  refusal?: string | null;
  notice?: FormNotice | null;
}

/** What the form says about the customer in it. */
export function customerFormView(
  draft: CustomerDraft,
  { mayWrite, refusal = null, notice = null }: FormSurroundings,
): CustomerFormView {
  const { edited, fields } = draft;
  const problems = [
    ...missingCustomerFields(fields, edited && withPrefixedVatNumber(edited)),
    ...recipientRules(fields, edited).map((rule) => ({ rule })),
  ].map(describeProblem);
  const emailProblem = invoiceEmailProblem(draft.invoiceEmail);
  // Nobody has done anything wrong in a form that has only just opened.
  const told = edited === null && !isTouched(draft) ? [] : problems;
  const isFiscal = customerKindOf(fields) === 'fiscal';
  const isDemoted = edited !== null && !edited.isLite && !isFiscal;
  const hasNoAddress = problems.length === 0 && isFiscal && invoiceMissing(fields).length === 3;
  const banners: (FormBanner | false | null)[] = [
    refusal !== null && { tone: 'danger', text: refusal },
    notice,
    told.length > 0 && { tone: 'danger', text: `Per salvare mancano: ${told.map(({ short }) => short).join(', ')}.` },
    isDemoted && { tone: 'danger', text: DEMOTED },
    hasNoAddress && { tone: 'info', text: NO_ADDRESS },
  ];
  return {
    title: edited ? 'Modifica cliente' : 'Nuovo cliente',
    saveLabel: !edited ? 'Salva il cliente' : isDemoted ? 'Salva come nominativo' : 'Salva le correzioni',
    missing: !mayWrite && hasNews(draft) ? NOT_ALLOWED : (problems[0]?.text ?? emailProblem),
    wrongFields: new Set(told.flatMap((problem) => problem.fields)),
    emailIsWrong: emailProblem !== null,
    banners: banners.filter((banner) => banner !== false && banner !== null),
  };
}
