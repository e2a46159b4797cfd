import type { FieldSegment } from '../../../domain/works/field-work';
import { newId } from '../../../platform/random/new-id';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { withoutSegment, withSegment, withSegmentPatched } from './copy/segments';
import type { SegmentChange } from './copy/segments';
import type { RunGesture } from './gesture';
import { foldIntoUnsentAdd } from './segment-commands';

type WorkedHours = Pick<FieldSegment, 'workId' | 'startAt' | 'endAt'> &
  Partial<Pick<FieldSegment, 'staffMemberId' | 'note' | 'workProductId'>>;

export const hoursGestures = (run: RunGesture, db: LocalDb) => ({
  /** Answers the id of the new hours. */
  addSegment({ workId, startAt, endAt, staffMemberId = '', note = null, workProductId = null }: WorkedHours): string {
    const id = newId();
    run(workId, ({ at, patch, queue }) => {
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
    run(workId, ({ patch, queue }) => {
      patch(workId, (work) => withSegmentPatched(work, id, change));
      if (foldIntoUnsentAdd(db, workId, id, change) === 'whole') return;
      queue(workLaneOf(workId), 'updateWorkSegment', { input: { id, ...change } });
    });
  },

  deleteSegment(id: string, workId: string): void {
    run(workId, ({ patch, queue }) => {
      patch(workId, (work) => withoutSegment(work, id));
      queue(workLaneOf(workId), 'deleteWorkSegment', { id });
    });
  },
});
