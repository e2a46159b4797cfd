import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { closeMissingText } from '../../../domain/works/close-missing';
import type { FieldWork } from '../../../domain/works/field-work';
import { allowedTransitions } from '../../../domain/works/work-status';
import { localCloseMissing } from '../../data/rules/local-close-missing';
import { detailCards, missingText } from '../cards/detail-cards';

/** Why the work can't be declared done; null when it can. */
export function notDoneReason(
  work: FieldWork,
  caps: WorkCapabilities,
  customers: readonly WorkCustomerItem[],
): string | null {
  const customerLite = customers.find(({ id }) => id === work.customerId)?.lite;
  const known = customerLite === undefined ? {} : { customerLite };
  const mayBeDone = work.status === 'done' || allowedTransitions(work.status).includes('done');
  return (
    closeMissingText(localCloseMissing(work, known)) ||
    missingText(detailCards(work, caps, known).missing) ||
    (mayBeDone ? null : 'Prima pianifica l’intervento.')
  );
}
