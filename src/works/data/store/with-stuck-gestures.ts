import type { CommandKind } from '../../../domain/commands/command-kinds';
import { isRecord, parseJson } from '../../../domain/json';
import type { FieldWork } from '../../../domain/works/field-work';
import type { WorkStatus } from '../../../domain/works/work-status';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { isGivenUp } from '../../../sync/refusals/work-rules';
import { withAssetChecklistAnswers, withChecklistAnswers, type FieldReply } from '../gestures/copy/checklists';
import { withSignerName, withStatus } from '../gestures/copy/notes-and-status';
import { withoutSegment, withSegment } from '../gestures/copy/segments';
import {
  withAssetDestination,
  withAssetScanned,
  withLineAsset,
  type GivenDestination,
} from '../gestures/copy/services-and-assets';

// What stands still until somebody has decided may stand for days. Meanwhile the office goes on changing the work, and the
// technician has to see that: its new question may be all that is missing.

/** What a command said; each kind has its own part of this. */
interface Said {
  id: string;
  noteId: string;
  assetId: string;
  workProductId?: string | null;
  answers: readonly FieldReply[];
  destination: GivenDestination | null;
  replacesLineId?: string;
  signerName: string;
  status: WorkStatus;
}

/** Lays one gesture over the cloud's work. `here` is the work as this device shows it, with the gesture. */
type Lay = (work: FieldWork, said: Said, here: FieldWork) => FieldWork;

function layHours(work: FieldWork, { id }: Said, here: FieldWork): FieldWork {
  const hours = here.segments.find((segment) => segment.id === id);
  return hours ? withSegment(work, hours) : withoutSegment(work, id);
}

const layPart =
  (part: 'deadlineExtensions' | 'lines' | 'notes', idOf = ({ id }: Said) => id): Lay =>
  (work, said, here) => {
    const isIt = ({ id }: { id: string }) => id === idOf(said);
    return { ...work, [part]: [...work[part].filter((other) => !isIt(other)), ...here[part].filter(isIt)] };
  };

const LAY: Partial<Record<CommandKind, Lay>> = {
  addWorkSegment: layHours,
  updateWorkSegment: layHours,
  deleteWorkSegment: layHours,
  // Two quantities are told apart by the lines that the technician knew: until they have decided, those stay.
  addWorkProduct: (work, said, here) =>
    said.replacesLineId ? { ...work, lines: here.lines } : layPart('lines')(work, said, here),
  addWorkNote: layPart('notes', ({ noteId }) => noteId),
  requestWorkDeadlineExtension: layPart('deadlineExtensions'),
  answerWorkChecklist: (work, { answers }) => withChecklistAnswers(work, answers),
  answerWorkAssetChecklist: (work, { assetId, workProductId = null, answers }) =>
    withAssetChecklistAnswers(work, { assetId, workProductId, answers }),
  recordAssetScan: (work, { assetId }) => withAssetScanned(work, assetId),
  addWorkProductAsset: (work, { workProductId, assetId }) => withLineAsset(work, workProductId!, assetId),
  setWorkAssetDestination: (work, { assetId, destination }) => withAssetDestination(work, assetId, destination),
  setWorkSignature: (work, { signerName }) => withSignerName(work, signerName),
  changeWorkStatus: (work, { status }) => withStatus(work, status),
};

interface StuckGesture {
  kind: string;
  state: 'flagged' | 'parked';
  rule: string | null;
  variables: string;
}

/** A step that was refused wasn't taken, and what will never arrive isn't there either. */
const isShown = ({ kind, state, rule }: StuckGesture): boolean =>
  state === 'parked' || (kind !== 'changeWorkStatus' && !isGivenUp(kind, rule));

/** The cloud's work with what was done here and waits for somebody to decide, or for the technician to be unblocked. */
export function withStuckGestures(db: LocalDb, work: FieldWork, here: FieldWork): FieldWork {
  const stuck = db.all<StuckGesture>(
    `SELECT kind, state, rule, variables FROM outbox_command
      WHERE order_id = ? AND state IN ('flagged', 'parked') ORDER BY seq`,
    [workLaneOf(work.id)],
  );
  return stuck.filter(isShown).reduce((shown, { kind, variables }) => {
    const given = parseJson(variables);
    const lay = LAY[kind as CommandKind];
    if (!lay || !isRecord(given)) return shown;
    return lay(shown, { ...given, ...(isRecord(given.input) && given.input) } as unknown as Said, here);
  }, work);
}
