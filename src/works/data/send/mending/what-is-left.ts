import { serverAnswered } from '../../../../api/graphql-executor';
import { PosFieldWorkStatusDocument } from '../../../../api/operations/works/field-works';
import type { CommandKind } from '../../../../domain/commands/command-kinds';
import type { JsonObject } from '../../../../domain/json';
import { isSameInstant } from '../../../../domain/time/wall-clock';
import type { Mending, Refused } from '../refused';
import { withoutCommandId } from '../without-command-id';
import { WORK_ALREADY_DONE_RULE, workRuleOf } from '../work-rule-of';
import { WORK_TRANSPORTS, type WorkCommandKind } from '../work-transports';
import { readWorkOf, staffMemberOf } from './read-work';

const LEFT: Partial<Record<CommandKind, (refused: Refused) => Promise<Mending>>> = {
  answerWorkChecklist: answersLeft,
  answerWorkAssetChecklist: answersLeft,
  addWorkSegment: hoursLeft,
  changeWorkStatus: stepLeft,
};

/** What is left of a command of which the cloud took a part, or which others have forestalled. */
export const whatIsLeft = (refused: Refused): Promise<Mending> =>
  LEFT[refused.command.kind as CommandKind]?.(refused) ?? Promise.resolve(null);

interface Answers {
  input: JsonObject & { answers: readonly { fieldId: string }[] };
}

/** Somebody has taken away a question, or one of its options: the other answers arrive all the same. */
async function answersLeft({ sender, command, variables, options }: Refused): Promise<Mending> {
  const { input } = variables as unknown as Answers;
  if (input.answers.length === 1) return null;
  const refused = new Map<string, string>();
  for (const answer of input.answers) {
    const alone = { ...variables, input: { ...input, answers: [answer] } };
    try {
      const transport = WORK_TRANSPORTS[command.kind as WorkCommandKind];
      if (transport !== 'upload') await sender.execute(transport, alone, withoutCommandId(options));
    } catch (error) {
      const rule = serverAnswered(error) ? workRuleOf(error) : null;
      if (rule === null) throw error;
      refused.set(answer.fieldId, rule);
    }
  }
  const [rule] = refused.values();
  if (rule === undefined) return 'came about';
  const said = JSON.parse(command.variables) as Answers;
  const answers = said.input.answers.filter(({ fieldId }) => refused.has(fieldId));
  return { ask: { ...said, input: { ...said.input, answers } }, rule };
}

/** The office has entered the same hours for whoever worked them. */
async function hoursLeft(refused: Refused): Promise<Mending> {
  const { startAt, endAt } = refused.variables.input as { startAt: string; endAt: string };
  const mine = await staffMemberOf(refused);
  const { now } = await readWorkOf(refused);
  const isThere = now?.segments.some(
    (segment) =>
      segment.staffMemberId === mine && isSameInstant(segment.startAt, startAt) && isSameInstant(segment.endAt, endAt),
  );
  return isThere ? 'came about' : null;
}

/** A step that isn't allowed from where the work is now may be one that it has already taken. */
async function stepLeft({ sender, command, variables, options }: Refused): Promise<Mending> {
  const { id, status: wanted } = variables.input as { id: string; status: string };
  const asked = { locationId: variables.locationId as string, id };
  const { work } = await sender.execute(PosFieldWorkStatusDocument, asked, withoutCommandId(options));
  if (work?.status === wanted) return 'came about';
  return work?.status === 'done' ? { ask: JSON.parse(command.variables), rule: WORK_ALREADY_DONE_RULE } : null;
}
