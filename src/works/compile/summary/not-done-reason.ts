import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { closeMissingText } from '../../../domain/works/close-missing';
import type { CloseMissingKey } from '../../../domain/works/close-missing';
import type { FieldChecklist, FieldWork } from '../../../domain/works/field-work';
import { allowedTransitions } from '../../../domain/works/work-status';
import { doneAssetIds } from '../../data/assets/done-assets';
import { localCloseMissing } from '../../data/rules/local-close-missing';
import { assetQuestions } from '../assets/asset-questions';
import { servicesFor } from '../assets/asset-records';
import { detailCards, missingText, workLevelGroups } from '../cards/detail-cards';

/** What somebody may not record doesn't keep them from closing the work. */
const RIGHT_TO_GIVE: Partial<Record<CloseMissingKey, keyof WorkCapabilities>> = { hours: 'hours', notes: 'notes' };

/** Why the work can't be declared done; null when it can. */
export function notDoneReason(
  work: FieldWork,
  caps: WorkCapabilities,
  customers: readonly WorkCustomerItem[],
): string | null {
  const customerLite = customers.find(({ id }) => id === work.customerId)?.lite;
  const known = customerLite === undefined ? {} : { customerLite };
  const missing = localCloseMissing(work, known).filter((key) => {
    const right = RIGHT_TO_GIVE[key];
    return !right || caps[right];
  });
  if (missing.join() === 'answers' && waitsOnlyForSignatures(work)) return SIGNATURE_MISSING;
  const mayBeDone = work.status === 'done' || allowedTransitions(work.status).includes('done');
  return (
    closeMissingText(missing) ||
    missingText(detailCards(work, caps, known).missing) ||
    (mayBeDone ? null : 'Prima pianifica l’intervento.')
  );
}

const SIGNATURE_MISSING = 'Manca la firma chiesta dalla checklist: si compila dal web.';

const openQuestions = (groups: readonly FieldChecklist[]) =>
  groups.flatMap(({ checklist }) => checklist.fields.filter(({ required, answer }) => required && !answer));

/** No page of the phone asks for those. */
function waitsOnlyForSignatures(work: FieldWork): boolean {
  const done = doneAssetIds(work);
  const aboutAssets = work.expectedAssets
    .filter(({ assetId }) => !done.has(assetId))
    .map(({ assetId }) => openQuestions(assetQuestions(work, assetId, ...servicesFor(work, assetId))));
  const open = [openQuestions(workLevelGroups(work)), ...aboutAssets];
  return aboutAssets.every(({ length }) => length > 0) && open.flat().every(({ kind }) => kind === 'SIGNATURE');
}
