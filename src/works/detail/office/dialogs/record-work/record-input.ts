import type { RecordWorkInput } from '../../../../../api/operations/works/work-changes';
import type { RemoteWork } from '../../../../../api/operations/works/works';
import type { DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { windowInstants } from '../../sections/plan/window-instants';
import type { RecordTarget } from './record-choices';

export interface RecordedWork {
  work: Pick<RemoteWork, 'id' | 'performedWork'>;
  timeZone: string;
  window: DayTimeWindow;
  target: RecordTarget | null;
  note: string;
  /** Only closes the work. */
  skipHours: boolean;
  markDone: boolean;
  performed: string;
  canReport: boolean;
  /** The hours are a technician's whom the office has chosen. */
  office: boolean;
  staffMemberId: string | null;
}

type BuiltInput = { ok: true; input: RecordWorkInput } | { ok: false; problem: string };

export const staffProblem = ({ office, staffMemberId }: Pick<RecordedWork, 'office' | 'staffMemberId'>) =>
  office && staffMemberId === null ? 'Scegli il tecnico a cui vanno le ore.' : null;

export function buildRecordInput(recorded: RecordedWork): BuiltInput {
  const { work, timeZone, window, target, office, staffMemberId } = recorded;
  const performedWork = recorded.performed.trim();
  // A text that nobody touched here stays away: the technician may have written another one since the page was read.
  const isNew = recorded.canReport && performedWork !== '' && performedWork !== work.performedWork?.trim();
  const done = { markDone: true, ...(isNew && { performedWork }) } as const;
  if (recorded.skipHours) return { ok: true, input: { workId: work.id, ...done } };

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
      ...(recorded.markDone && done),
    },
  };
}
