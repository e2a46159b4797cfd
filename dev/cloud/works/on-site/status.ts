/*
 * Moves a work from one status to another and guards what has to be true before it may close. Both
 * exported operations lead to moveTo, which checks the transition, then the conditions of the
 * target, and stores the status last, so a refusal leaves the work as it was. What done demands
 * depends on the scope: own gets the list of missingToClose for an intervention, other cases the
 * checks of demandComplete itself.
 */
import { WorkStatus } from '../../../../src/api/schema-enums';
import { CLOSE_MISSING_KEYS, type CloseMissingKey } from '../../../../src/domain/works/close-missing';
import { allowedTransitions } from '../../../../src/domain/works/work-status';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { WorkRecord } from '../records';
import { holds, type Scope } from '../rights';
import { changeWork, demandNotInvoiced, openWork, refuseWork } from '../work';
import { checklistsOf, missingAssetIds, missingFieldIds } from './checklists';

/** What keeps a technician from closing a job: only what they have the right to put there themselves. */
function missingToClose(context: CloudContext, work: WorkRecord): CloseMissingKey[] {
  const { state } = context;
  const may = (key: Parameters<typeof holds>[2]) => holds(context, work.locationId, key);
  const customer = state.customers.get(work.customerId);
  // Any of the three is enough: a work with a checklist does not miss notes even if nobody wrote a
  // word.
  const unwritten = !work.performedWork?.trim() && work.notes.length === 0 && checklistsOf(state, work).length === 0;
  // A missing customer or answer blocks whatever the rights are. A lite customer, absent hours and
  // absent notes block only those who could supply them, so someone without the right to hours can
  // close without any.
  const missing: Record<CloseMissingKey, boolean> = {
    customer: !customer || (customer.kind === 'lite' && may('workSelf.customerPromote')),
    answers: missingFieldIds(state, work).length + missingAssetIds(state, work).length > 0,
    hours: may('workSelf.hours') && state.workSegments.where('workId', work.id).length === 0,
    notes: may('workSelf.report') && unwritten,
  };
  // Gives the keys in the order of CLOSE_MISSING_KEYS, whatever the order above.
  return CLOSE_MISSING_KEYS.filter((key) => missing[key]);
}

function demandComplete(context: CloudContext, work: WorkRecord, scope: Scope): void {
  const { state } = context;
  if (work.kind === 'INTERVENTION' && scope === 'own') {
    const missing = missingToClose(context, work);
    if (missing.length > 0) throw refuseWork('work_close_incomplete', { missing });
    // Ends here, so the test for a text or hours below does not apply to them.
    return;
  }
  const gaps = { missingFieldIds: missingFieldIds(state, work), missingAssetIds: missingAssetIds(state, work) };
  if (gaps.missingFieldIds.length + gaps.missingAssetIds.length > 0) {
    throw refuseWork('work_checklist_incomplete', gaps);
  }
  // For an intervention one of the two is enough, a text that is not blank or a segment of hours.
  // Other kinds need only their checklists complete.
  const isTold = Boolean(work.performedWork?.trim()) || state.workSegments.where('workId', work.id).length > 0;
  if (work.kind === 'INTERVENTION' && !isTold) throw refuseWork('work_not_completable');
}

/** The steps that a technician may take; to plan anew and to reopen is the office's. */
const OWN_STEPS: readonly WorkStatus[] = [
  WorkStatus.InProgress,
  WorkStatus.OnHold,
  WorkStatus.Done,
  WorkStatus.Canceled,
];

export function moveTo(context: CloudContext, work: WorkRecord, scope: Scope, status: WorkStatus): WorkRecord {
  const isReopened = work.status === 'done' || work.status === 'canceled';
  // Leaving done or canceled is not an own step, even when the target is on the list.
  const isOwnStep = OWN_STEPS.includes(status) && !isReopened;
  if (!allowedTransitions(work.status).includes(status) || (scope === 'own' && !isOwnStep)) {
    throw refuseWork('invalid_status_transition');
  }
  // A work without a planned start cannot be scheduled.
  if (status === 'scheduled' && work.plannedStartAt === null) throw refuseWork('status_contradicts_planned_dates');
  // Once invoiced, a finished or canceled work stays as it is.
  if (isReopened) demandNotInvoiced(work);
  if (status === 'done') demandComplete(context, work, scope);
  // The time of completion is set on reaching done and cleared by any other move, so a reopened
  // work has none.
  return changeWork(context, work, { status, doneAt: status === 'done' ? context.nextInstant() : null });
}

interface NewStatus {
  id: string;
  status: WorkStatus;
}

export function changeWorkStatus({ locationId, input }: AtLocation & { input: NewStatus }, context: CloudContext) {
  // Canceling asks for a right of its own, apart from the one for other changes of status.
  const { work, scope } = openWork(context, locationId, input.id, input.status === 'canceled' ? 'cancel' : 'status');
  return moveTo(context, work, scope, input.status);
}

export const cancelWork = ({ locationId, id }: AtLocation & { id: string }, context: CloudContext) =>
  changeWorkStatus({ locationId, input: { id, status: WorkStatus.Canceled } }, context);
