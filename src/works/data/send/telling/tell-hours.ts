import { PosFieldUpdateWorkSegmentDocument } from '../../../../api/operations/works/field-works';
import { isSameInstant } from '../../../../domain/time/wall-clock';
import { billedLineId, unbilledHours } from '../../../../domain/works/billed-hours';
import type { FieldSegment, FieldWork } from '../../../../domain/works/field-work';
import { newId } from '../../../../platform/random/new-id';
import { HOURS_BESIDE_RULE, HOURS_CORRECTED_RULE, type KnownHours } from '../../gestures/segment-commands';
import { overlap } from '../../hours/overlaps';
import { readWorkOf, staffMemberOf } from '../mending/read-work';
import type { Mending, WorkSending } from '../refused';
import { withoutCommandId } from '../without-command-id';
import { tell } from './tell';

interface ToldHours {
  /** The hours that the phone knew on the work when these were told; absent once somebody has said that these add to all others. */
  beside?: readonly string[];
  /** What was asked about the last time. */
  theirs?: readonly Times[];
  /** Older forms of these. */
  refused?: readonly Times[];
  /** Their service is gone: the office says where they go. */
  isOnNoService?: true;
  input: FieldSegment;
}

/**
 * Hours may have been told before there was a service for them. The work is read after they are there, as the office reads it
 * after it has added a service: whichever is first, one of the two sees the other. It also tells whether the cloud has them in a
 * form that it had refused at first.
 */
export async function tellHours(sending: WorkSending): Promise<Mending> {
  const { sender, options } = sending;
  const { beside, theirs: _, refused = [], isOnNoService, ...said } = sending.variables as unknown as ToldHours;
  const theirs = beside ? await writtenSince(sending, beside, said.input) : [];
  if (theirs.length > 0) return { ask: { ...sending.variables, theirs }, rule: HOURS_BESIDE_RULE };
  await tell({ ...sending, variables: { ...said } });
  const { id, startAt, endAt, workProductId } = said.input;
  if (workProductId && refused.length === 0) return 'came about';
  const { now } = await readWorkOf(sending);
  const there = now?.segments.find((segment) => segment.id === id);
  if (!there) return 'came about';
  const update = (change: Partial<FieldSegment>) => {
    const billed = { locationId: sending.variables.locationId, input: { id, ...change } };
    return sender.execute(PosFieldUpdateWorkSegmentDocument, billed, withoutCommandId(options));
  };
  const isOld = !isSameTime(there, { startAt, endAt }) && refused.some((form) => isSameTime(there, form));
  if (isOld) await update({ startAt, endAt });
  const isUnbilled = !isOnNoService && unbilledHours(now!.lines, [there]).length > 0;
  const lineId = isUnbilled ? billedLineId(now!.lines, null, workProductId) : null;
  if (lineId) await update({ workProductId: lineId });
  return 'came about';
}

/**
 * What the office has written for the same person meanwhile: both would be billed. Where it has hours of the same time as some that
 * were told here, it means those, and the cloud takes only one of the two.
 */
async function writtenSince(sending: WorkSending, beside: readonly string[], { id }: FieldSegment): Promise<Times[]> {
  const { now } = await readWorkOf(sending);
  const segments = now?.segments ?? [];
  if (segments.some((segment) => segment.id === id)) return [];
  const here = toldHere(sending);
  const isNews = (segment: FieldSegment) =>
    !beside.includes(segment.id) && !here.some((told) => told.id === segment.id || overlap(told, segment));
  const news = segments.filter(isNews);
  const mine = news.length > 0 && (await staffMemberOf(sending));
  return news.filter(({ staffMemberId }) => staffMemberId === mine);
}

/** All that this person has told of the work: what was refused may go after what was told later. */
const toldHere = ({ db, command }: WorkSending): (Times & { id: string })[] =>
  db.all(
    `SELECT variables ->> '$.input.id' AS id, variables ->> '$.input.startAt' AS startAt,
        variables ->> '$.input.endAt' AS endAt
      FROM outbox_command
      WHERE order_id = ? AND signer_user_id IS ? AND kind = 'addWorkSegment' AND json_valid(variables)`,
    [command.orderId, command.signerUserId],
  );

interface ToldCorrection {
  before?: KnownHours;
  /** Under which id the cloud hears of it: by that of the command it may know an older try. */
  as?: string;
  id?: string;
  input?: Partial<FieldSegment>;
}

/** An older word about hours doesn't undo what the office has corrected since. */
export async function tellCorrectedHours(sending: WorkSending): Promise<Mending> {
  const { before, as, ...said } = sending.variables as ToldCorrection;
  const { now } = before ? await readWorkOf(sending) : { now: null };
  const there = now?.segments.find(({ id }) => id === (said.input?.id ?? said.id));
  if (before && there && isCorrectedSince(now!, there, before, said.input)) {
    const { startAt, endAt, workProductId } = there;
    // Whoever insists means the hours as they have them.
    const input = said.input && { startAt: before.startAt, endAt: before.endAt, ...said.input };
    const ask = { ...said, ...(input && { input }), before: { startAt, endAt, workProductId }, as: newId() };
    return { ask, rule: HOURS_CORRECTED_RULE };
  }
  const { headers, ...options } = sending.options;
  const anew = as ? { ...options, headers: { ...headers, 'x-command-id': as } } : sending.options;
  return tell({ ...sending, variables: said, options: anew });
}

type Times = Pick<FieldSegment, 'endAt' | 'startAt'>;
const isSameTime = (one: Times, other: Times) =>
  isSameInstant(one.startAt, other.startAt) && isSameInstant(one.endAt, other.endAt);

/** Whether the change would take back what others have made of the hours; without one they are to be deleted. */
function isCorrectedSince(
  { lines }: FieldWork,
  there: FieldSegment,
  before: KnownHours,
  change?: Partial<FieldSegment>,
): boolean {
  const isMoved = !isSameTime(there, before) && !(change && isSameTime(there, { ...before, ...change }));
  // Hours on no service go to the only one there is: nobody has chosen that.
  const isChosen = there.workProductId !== (before.workProductId ?? billedLineId(lines, null));
  const isOnAnother = there.workProductId !== before.workProductId && isChosen;
  if (!change) return isMoved || isOnAnother;
  const { startAt, endAt, workProductId } = change;
  return (
    (isMoved && Boolean(startAt ?? endAt)) || (isOnAnother && !!workProductId && workProductId !== there.workProductId)
  );
}
