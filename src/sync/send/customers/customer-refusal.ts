import type { GraphqlRequestError } from '../../../api/graphql-executor';
import { dropLocalCustomerEdits } from '../../../store/customers/catalogue-copies';
import { markRefused } from '../../../store/customers/copy-marks';
import { discardFlagged } from '../../outbox/queue/command-moves';
import { pendingKinds } from '../../outbox/queue/outbox-queries';
import { flagged, type RefusalReading } from '../refusals/refusal';
import { subjectsOf } from './customer-subjects';

/** The rules that a person can do something about. */
const CUSTOMER_RULES = [
  'customer_id_taken',
  'customer_fiscal_duplicate',
  'customer_type_missing',
  'customer_type_conflict',
  'fiscal_identifier_required',
  'first_name_requires_last_name',
  'last_name_requires_first_name',
  'customer_location_ambiguous',
  'customer_business_mismatch',
  'customer_has_documents',
  'customer_already_fiscal',
  'contact_recipient_required',
  'contact_id_taken',
  'contact_customer_business_mismatch',
  'contact_address_customer_mismatch',
  'contact_location_mismatch',
  'address_id_taken',
  'address_field_required',
  'address_customer_business_mismatch',
  'address_location_mismatch',
  'vat_number_invalid',
];

const customerRuleOf = ({ code, extensions }: GraphqlRequestError) =>
  (code === 'CUSTOMER_INVALID' && CUSTOMER_RULES.find((rule) => rule === extensions?.rule)) || null;

export const readCustomerRefusal: RefusalReading = (refusal) => {
  const { db, command, error } = refusal;
  const rule = customerRuleOf(error);
  if (rule === null) return null;
  const [subject] = subjectsOf(command);
  return flagged(refusal, rule, 'sync: anagrafica rifiutata dal server, comando segnalato', () => {
    if (subject === undefined) return;
    if (rule === 'customer_has_documents' && command.kind === 'updateCustomer') {
      // The cloud keeps the fiscal data that its documents name, and so does the till. Nobody has to decide anything.
      discardFlagged(db, command.id);
      const isEditedAgain = pendingKinds(db, command.orderId ?? subject.id).length > 0;
      if (isEditedAgain || dropLocalCustomerEdits(db, subject.id)) return;
    }
    markRefused(db, subject.copy, subject.id, rule, error.extensions?.details);
  });
};
