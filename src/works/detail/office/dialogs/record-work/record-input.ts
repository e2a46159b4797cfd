import type { RecordWorkInput } from '../../../../../api/operations/works/work-changes';
import type { RemoteWork } from '../../../../../api/operations/works/works';
import type { DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { windowInstants } from '../../sections/plan/window-instants';
import type { RecordTarget } from './record-choices';

export interface RecordedWork {
  work: Pick<RemoteWork, 'id' | 'performedWork' | 'status'>;
  timeZone: string;
  window: DayTimeWindow;
  target: RecordTarget | null;
  note: string;
  /** There are none to add. */
  skipHours: boolean;
  markDone: boolean;
  performed: string;
  canReport: boolean;
  /** The hours are a technician's whom the office has chosen. */
  office: boolean;
  staffMemberId: string | null;
}

/** Without an input nothing is left to say. */
type BuiltInput = { ok: true; input: RecordWorkInput | null } | { ok: false; problem: string };

export const staffProblem = ({ office, staffMemberId }: Pick<RecordedWork, 'office' | 'staffMemberId'>) =>
  office && staffMemberId === null ? 'Scegli il tecnico a cui vanno le ore.' : null;

export function buildRecordInput(recorded: RecordedWork): BuiltInput {
  const { work, timeZone, window, target, office, staffMemberId } = recorded;
  const performedWork = recorded.performed.trim();
  // A text that nobody touched here stays away: the technician may have written another one since the page was read.
  const isNew = recorded.canReport && performedWork !== '' && performedWork !== work.performedWork?.trim();
  // What is done already can't be closed again.
  const close = work.status !== 'done' && ({ markDone: true } as const);
  const done = recorded.markDone && { ...close, ...(isNew && { performedWork }) };
  if (recorded.skipHours) return { ok: true, input: done && (close || isNew) ? { workId: work.id, ...done } : null };

  const when = windowInstants(window, timeZone);
  if (!when.ok) return when;
  const problem = target ? staffProblem(recorded) : 'Scegli un servizio.';
  if (problem) return { ok: false, problem };
  const note = recorded.note.trim();
  return {
    ok: true,
    input: {
      workId: work.id,
      startAt: when.startAt,
      endAt: when.endAt,
      ...target,
      ...(office && staffMemberId && { staffMemberId }),
      ...(note && { note }),
      ...done,
    },
  };
}
