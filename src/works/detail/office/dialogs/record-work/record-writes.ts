import { serverAnswered } from '../../../../../api/graphql-executor';
import type { RecordWorkInput } from '../../../../../api/operations/works/work-changes';
import type { RemoteSegment, RemoteWork } from '../../../../../api/operations/works/works';
import { isSameInstant } from '../../../../../domain/time/wall-clock';
import type { WorkMutations } from '../../../../data/online/work-mutations';

/** The hours on a work that weren't there when somebody has `seen` it. */
export const arrivedHours = (now: RemoteWork, seen: RemoteWork): RemoteSegment[] =>
  now.segments.filter(({ id }) => !seen.segments.some((known) => known.id === id));

/** Whether what was to be recorded stands on the work. */
const isThere = ({ startAt, endAt }: RecordWorkInput, { segments, status }: RemoteWork): boolean =>
  startAt && endAt
    ? segments.some((hours) => isSameInstant(hours.startAt, startAt) && isSameInstant(hours.endAt, endAt))
    : status === 'done';

/** What one window records of a work. */
export function recordWrites({ recordWork, workNow }: Pick<WorkMutations, 'recordWork' | 'workNow'>) {
  /** What was sent without an answer. The same again goes as the same command. */
  let lost: string | null = null;

  /**
   * Nobody tells a page that the technician's phone has told its hours, or closed the work. If that has happened since it was
   * `seen`, this answers the work as it is now, and records nothing.
   */
  return async function record(input: RecordWorkInput, seen: RemoteWork): Promise<RemoteWork | null> {
    const now = await workNow(input.workId);
    const isMine = now !== null && lost === JSON.stringify(input) && isThere(input, now);
    if (now && !isMine) {
      const isClosed = input.markDone === true && now.status === 'done';
      if (isClosed && !input.startAt && input.performedWork === undefined) return null;
      if (isClosed || (input.startAt && arrivedHours(now, seen).length > 0)) return now;
    }
    try {
      await recordWork(input);
    } catch (error) {
      lost = serverAnswered(error) ? null : JSON.stringify(input);
      throw error;
    }
    return null;
  };
}
