import type { FieldSegment } from '../../../domain/works/field-work';
import { newId } from '../../../platform/random/new-id';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { withoutSegment, withSegment, withSegmentPatched } from './copy/segments';
import type { SegmentChange } from './copy/segments';
import type { GestureSetting, RunGesture } from './gesture';
import { foldIntoUnsentAdd, takeRefusedCorrections, withdrawRefusedAdd } from './segment-commands';

type WorkedHours = Pick<FieldSegment, 'workId' | 'startAt' | 'endAt'> &
  Partial<Pick<FieldSegment, 'staffMemberId' | 'note' | 'workProductId'>>;

export const hoursGestures = (run: RunGesture, { db, locationId, signerUserId }: GestureSetting) => ({
  /** Answers the id of the new hours. */
  addSegment({ workId, startAt, endAt, note = null, workProductId = null, ...given }: WorkedHours): string {
    const id = newId();
    // A colleague who takes over the phone before the cloud has heard of them must not find them as their own.
    const staffMemberId = given.staffMemberId ?? staffMemberIdOf(db, locationId, signerUserId?.() ?? null) ?? '';
    run(({ at, patch, queue }) => {
      const segment = { id, workId, staffMemberId, startAt, endAt, note, workProductId };
      patch(workId, (work) => withSegment(work, segment));
      // Whose hours they are is for the cloud to say: whoever signs the command.
      const input = {
        id,
        workId,
        startAt,
        endAt,
        workProductId: workProductId ?? undefined,
        note: note ?? undefined,
        deviceAt: at,
      };
      queue(workLaneOf(workId), 'addWorkSegment', { input });
    });
    return id;
  },

  updateSegment({ id, workId, ...given }: { id: string; workId: string } & SegmentChange): void {
    const change = Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined));
    run(({ patch, queue }) => {
      patch(workId, (work) => withSegmentPatched(work, id, change));
      if (foldIntoUnsentAdd(db, workId, id, change) === 'whole') return;
      const input = { id, ...takeRefusedCorrections(db, workId, id), ...change };
      queue(workLaneOf(workId), 'updateWorkSegment', { input });
    });
  },

  deleteSegment(id: string, workId: string): void {
    run(({ patch, queue }) => {
      patch(workId, (work) => withoutSegment(work, id));
      queue(workLaneOf(workId), 'deleteWorkSegment', { id });
      withdrawRefusedAdd(db, workId, id);
    });
  },
});
