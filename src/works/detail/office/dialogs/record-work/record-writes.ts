import { serverAnswered } from '../../../../../api/graphql-executor';
import type { RecordWorkInput } from '../../../../../api/operations/works/work-changes';
import type { RemoteSegment, RemoteWork } from '../../../../../api/operations/works/works';
import type { WorkMutations } from '../../../../data/online/work-mutations';

/** The hours on a work that weren't there when somebody has `seen` it. */
export const arrivedHours = (now: RemoteWork, seen: RemoteWork): RemoteSegment[] =>
  now.segments.filter(({ id }) => !seen.segments.some((known) => known.id === id));

/** What one window records of a work. */
export function recordWrites({ recordWork, workNow }: Pick<WorkMutations, 'recordWork' | 'workNow'>) {
  /** What was sent without an answer. The same again goes as the same command, and may be what the work shows by now. */
  let lost: string | null = null;

  /**
   * Nobody tells a page that the technician's phone has told its hours, or closed the work. If that has happened since it was
   * `seen`, this answers the work as it is now, and records nothing.
   */
  return async function record(input: RecordWorkInput, seen: RemoteWork): Promise<RemoteWork | null> {
    const now = lost === JSON.stringify(input) ? null : await workNow(input.workId);
    const isClosed = input.markDone === true && now?.status === 'done';
    if (isClosed && !input.startAt && input.performedWork === undefined) return null;
    if (now && (isClosed || (input.startAt && arrivedHours(now, seen).length > 0))) return now;
    try {
      await recordWork(input);
    } catch (error) {
      lost = serverAnswered(error) ? null : JSON.stringify(input);
      throw error;
    }
    return null;
  };
}
