/*
 * Records in one call what was done on a work: hours, the written account and, if asked, that it
 * is done. The order carries meaning: hours and text are stored before moveTo runs, since its
 * check for completeness has to count them. Each part opens the work with its own right, so a
 * caller needs only the rights for what they send.
 */
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { WorkRecord } from '../records';
import { changeWork, openWork, refuseWork } from '../work';
import { addHours } from './hours';
import { addLine, openForLines } from './lines';
import { moveTo } from './status';

interface WorkDone {
  workId: string;
  startAt?: string | null;
  endAt?: string | null;
  staffMemberId?: string | null;
  workProductId?: string | null;
  productId?: string | null;
  note?: string | null;
  markDone?: boolean | null;
  performedWork?: string | null;
}

/** Refuses what says only half of the hours. */
function slotOf({ startAt, endAt, workProductId, productId }: WorkDone) {
  // Empty text counts as no target, as it does for the two times below.
  const hasTarget = Boolean(workProductId) || Boolean(productId);
  if (!startAt && !endAt) {
    if (hasTarget) throw refuseWork('record_work_target_without_slot');
    return null;
  }
  if (!startAt || !endAt) throw refuseWork('record_work_slot_incomplete');
  // Hours go either to an existing line or to a new one for a product; naming both is refused like
  // naming none.
  if (!hasTarget || (workProductId && productId)) throw refuseWork('record_work_target_required');
  return { startAt, endAt };
}

export function recordWork({ locationId, input }: AtLocation & { input: WorkDone }, context: CloudContext): WorkRecord {
  const { workId, productId, staffMemberId, note, performedWork, markDone } = input;
  const slot = slotOf(input);
  // An empty account still counts as something to record, since only null and undefined are passed
  // over here.
  if (!slot && !markDone && performedWork == null) throw refuseWork('record_work_nothing_to_record');
  if (slot) {
    const { work, scope } = openWork(context, locationId, workId, 'hours');
    // A product gets a new line that takes its quantity from the segments, so the hours added next
    // fill it. This also asks for the right to lines and for a work not yet invoiced.
    const line = productId
      ? addLine(context, openForLines(context, locationId, workId), { productId, quantityMode: 'from_segments' })
      : null;
    const workProductId = line?.id ?? input.workProductId;
    addHours(context, work, scope, { ...slot, staffMemberId, note, workProductId });
  }
  // Opened anew after the hours were added. Without an account to write, the right to read is
  // enough at this point.
  let work = openWork(context, locationId, workId, performedWork == null ? 'read' : 'report').work;
  work = changeWork(context, work, performedWork == null ? {} : { performedWork });
  // The right to change the status is asked for only when the work is to be marked done.
  return markDone ? moveTo(context, work, openWork(context, locationId, workId, 'status').scope, 'done') : work;
}
