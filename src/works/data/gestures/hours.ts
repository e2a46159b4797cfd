import type { FieldSegment } from '../../../domain/works/field-work';
import { newId } from '../../../platform/random/new-id';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { withoutSegment, withSegment, withSegmentPatched, type SegmentChange } from './copy/segments';
import type { GestureSetting, RunGesture } from './gesture';
import { foldIntoUnsentAdd, takeRefusedCorrections, withdrawRefusedAdd, type KnownHours } from './segment-commands';
import { readFieldWork } from '../store/field-works';

type WorkedHours = Pick<FieldSegment, 'workId' | 'startAt' | 'endAt'> &
  Partial<Pick<FieldSegment, 'staffMemberId' | 'note' | 'workProductId'>>;

const knownSegment = (db: LocalDb, workId: string, id: string): FieldSegment | undefined =>
  readFieldWork(db, workId)?.segments.find((segment) => segment.id === id);

const beforeOf = (known: FieldSegment | undefined): KnownHours | undefined =>
  known && { startAt: known.startAt, endAt: known.endAt, workProductId: known.workProductId };

export const hoursGestures = (run: RunGesture, { db, locationId, signerUserId }: GestureSetting) => ({
  /** Answers the id of the new hours. */
  addSegment({ workId, startAt, endAt, note = null, workProductId = null, ...given }: WorkedHours): string {
    const id = newId();
    // A colleague who takes over the phone before the cloud has heard of them must not find them as their own.
    const staffMemberId = given.staffMemberId ?? staffMemberIdOf(db, locationId, signerUserId?.() ?? null) ?? '';
    run(({ at, patch, queue }) => {
      const segment = { id, workId, staffMemberId, startAt, endAt, note, workProductId };
      const beside = readFieldWork(db, workId)?.segments.map((known) => known.id);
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
      queue(workLaneOf(workId), 'addWorkSegment', { beside, input });
    });
    return id;
  },

  updateSegment({ id, workId, ...given }: { id: string; workId: string } & SegmentChange): void {
    const known = knownSegment(db, workId, id);
    // What stays as it is isn't said: the office may have corrected it meanwhile.
    const isChange = ([name, value]: [string, unknown]) =>
      value !== undefined && value !== known?.[name as keyof SegmentChange];
    const change = Object.fromEntries(Object.entries(given).filter(isChange));
    run(({ patch, queue }) => {
      patch(workId, (work) => withSegmentPatched(work, id, change));
      if (foldIntoUnsentAdd(db, workId, id, change)) return;
      const refused = takeRefusedCorrections(db, workId, id);
      const before = refused.before ?? beforeOf(known);
      queue(workLaneOf(workId), 'updateWorkSegment', { before, input: { id, ...refused.change, ...change } });
    });
  },

  deleteSegment(id: string, workId: string): void {
    const known = knownSegment(db, workId, id);
    run(({ patch, queue }) => {
      patch(workId, (work) => withoutSegment(work, id));
      const before = takeRefusedCorrections(db, workId, id).before ?? beforeOf(known);
      queue(workLaneOf(workId), 'deleteWorkSegment', { before, id });
      withdrawRefusedAdd(db, workId, id);
    });
  },
});
