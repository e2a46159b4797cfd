import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { closeMissingText, type CloseMissingKey } from '../../../domain/works/close-missing';
import type { FieldChecklist, FieldWork } from '../../../domain/works/field-work';
import { allowedTransitions } from '../../../domain/works/work-status';
import { assetStates } from '../../data/assets/done-assets';
import { localCloseMissing } from '../../data/rules/local-close-missing';
import { detailCards, missingText, workLevelGroups } from '../cards/detail-cards';

/** What somebody may not record doesn't keep them from closing the work. */
const RIGHT_TO_GIVE: Partial<Record<CloseMissingKey, keyof WorkCapabilities>> = { hours: 'hours', notes: 'notes' };

/** The work's customer, if somebody who has only written them down so far may tell the rest too. */
export const customerToComplete = (
  { customerId }: FieldWork,
  caps: WorkCapabilities,
  customers: readonly WorkCustomerItem[],
): WorkCustomerItem | null =>
  (caps.customerPromote && customers.find(({ id, lite }) => lite && id === customerId)) || null;

/** Why the work can't be declared done; null when it can. */
export function notDoneReason(
  work: FieldWork,
  caps: WorkCapabilities,
  customers: readonly WorkCustomerItem[],
): string | null {
  const known = { customerLite: customerToComplete(work, caps, customers) !== null };
  const missing = localCloseMissing(work, known).filter((key) => {
    const right = RIGHT_TO_GIVE[key];
    return !right || caps[right];
  });
  if (missing.join() === 'answers' && waitsOnlyForSignatures(work)) return SIGNATURE_MISSING;
  const mayBeDone = work.status === 'done' || allowedTransitions(work.status).includes('done');
  return (
    closeMissingText(missing, work.customerId !== null) ||
    missingText(detailCards(work, caps, known).missing) ||
    (mayBeDone ? null : 'Prima pianifica l’intervento.')
  );
}

const SIGNATURE_MISSING = 'Manca la firma chiesta dalla checklist: si compila dal web.';

const openQuestions = (groups: readonly FieldChecklist[]) =>
  groups.flatMap(({ checklist }) => checklist.fields.filter(({ required, answer }) => required && !answer));

/** No page of the phone asks for those. */
const waitsOnlyForSignatures = (work: FieldWork): boolean =>
  [...assetStates(work).values()].every((state) => state === 'done' || state === 'unsigned') &&
  openQuestions(workLevelGroups(work)).every(({ kind }) => kind === 'SIGNATURE');
