import type { GraphqlCallOptions } from '../../../../api/graphql-executor';
import {
  PosFieldAddWorkProductDocument,
  PosFieldRemoveWorkProductDocument,
} from '../../../../api/operations/works/field-works';
import type { FieldLine, FieldWork } from '../../../../domain/works/field-work';
import type { LocalDb } from '../../../../store/local-db';
import { discardCommandsWith, noteTried } from '../../../../sync/outbox/queue/command-moves';
import type { QueuedCommand } from '../../../../sync/outbox/queue/queued-command';
import type { FieldWorkRule } from '../../../../sync/refusals/work-rules';
import { readWorkOf } from '../mending/read-work';
import type { Mending, WorkSending } from '../refused';
import { withoutCommandId } from '../without-command-id';
import { NOT_FOUND_RULE, workRuleOf } from '../work-rule-of';
import { tell } from './tell';

/** Two people have corrected the same quantity. */
export const CORRECTED_ELSEWHERE_RULE = 'work_quantity_corrected_elsewhere';

/** The last error of a correction that has got no further than to add its line. */
export const BOTH_LINES = 'the work was taken away, and both lines are on it';
const NOT_MINE_RULE = 'work_line_not_mine' satisfies FieldWorkRule;
export const INVOICED_RULE = 'work_already_invoiced' satisfies FieldWorkRule;

/** What a command says of a line, and which one it takes the place of. */
export interface ToldQuantity {
  locationId: string;
  replacesLineId?: string;
  /** The new line may have been there once. */
  wasTried?: true;
  input: { id: string; productId: string; quantity: string };
}

/**
 * Another quantity is another line. The new one is added before the old one goes, since nobody may ever come to add it. Each
 * try begins with how the work stands: the last one may have got to any point.
 */
export async function tellQuantity(sending: WorkSending): Promise<Mending> {
  const { sender, db, command, options } = sending;
  const { locationId, replacesLineId, wasTried, input } = sending.variables as unknown as ToldQuantity;
  if (!replacesLineId) return tell(sending);
  const replaced = replacedLines(db, command.orderId!, replacesLineId);
  settleQuestions(db, command, replaced);
  const once = withoutCommandId(options);
  const add = (how: GraphqlCallOptions) => sender.execute(PosFieldAddWorkProductDocument, { locationId, input }, how);
  const hasNewLine = (work: FieldWork) => work.lines.some(({ id }) => id === input.id);
  let { now, known } = await readWorkOf(sending);
  if (wasTried && now && !hasNewLine(now)) {
    // The last try may still be on its way, and would put the line back when that has long been corrected again. Under the
    // command's id the cloud takes only the first of the two.
    await add(options).catch(ruleOrThrow);
    ({ now, known } = await readWorkOf(sending));
  }
  const remove = (id: string) => sender.execute(PosFieldRemoveWorkProductDocument, { locationId, id }, once);
  const tried = { ...sending, variables: { ...sending.variables, wasTried: true } };
  // Somebody else's for now. What was corrected there meanwhile can be seen once it is back.
  const isAway = { ask: tried.variables, rule: 'work_not_assigned_to_me' };
  const isHalfDone = { ...isAway, reason: BOTH_LINES };
  if (!now) {
    // Of an older try the new line may be there.
    const left = await remove(input.id).then(() => NOT_FOUND_RULE, ruleOrThrow);
    return left === NOT_MINE_RULE ? isHalfDone : isAway;
  }

  const isThere = hasNewLine(now);
  const standing = now.lines.filter(({ id }) => replaced.includes(id));
  // The same product may stand on other lines, which nobody has corrected.
  const isTheirs = ({ id, productId }: FieldLine) =>
    productId === input.productId &&
    ![input.id, ...replaced].includes(id) &&
    !known?.lines.some((line) => line.id === id);
  // Until the old line goes, others see both, and may correct either.
  const isOvertaken = standing.length === 0 || (wasTried && !isThere);
  const corrected = isOvertaken ? now.lines.filter(isTheirs) : [];
  const theirs = corrected.at(-1);
  if (theirs) {
    // Whoever found both lines there may have corrected each: their last word stands.
    const hadBoth = standing.length === 0 && wasTried && !isThere;
    for (const { id } of hadBoth ? corrected.slice(0, -1) : standing) await remove(id);
    if (isThere) await remove(input.id);
    if (Number(theirs.quantity) === Number(input.quantity)) return 'came about';
    const rule = CORRECTED_ELSEWHERE_RULE;
    const reason = `${rule}: ${theirs.quantity} ${input.quantity}`;
    return { ask: { ...sending.variables, replacesLineId: theirs.id }, rule, reason };
  }

  if (!isThere) {
    noteTried(db, command.id);
    // Once taken away again it has to be added anew: under the command's id the cloud would only repeat its answer.
    await add(wasTried ? once : options).catch((error: unknown) => {
      // An earlier try has arrived just now.
      if (workRuleOf(error) !== 'work_line_id_taken') throw error;
    });
  }
  for (const { id } of standing) {
    try {
      await remove(id);
    } catch (error) {
      // The next try goes on from here. A line that is taken away in between could go after that has settled for it.
      const rule = ruleOrThrow(error);
      // Somebody has been faster, and may have put theirs in its place.
      if (rule === NOT_FOUND_RULE) return tellQuantity(tried);
      if (rule === NOT_MINE_RULE) return isHalfDone;
      const left = await remove(input.id).then(() => NOT_FOUND_RULE, ruleOrThrow);
      if (left === INVOICED_RULE) return { ...isHalfDone, rule: INVOICED_RULE };
      throw error;
    }
  }
  return 'came about';
}

function ruleOrThrow(error: unknown): string {
  const rule = workRuleOf(error);
  if (rule === null) throw error;
  return rule;
}

/**
 * The line, and what it was to replace itself if the cloud never had it: the later word stands for both. Where two people have
 * corrected the quantity that is a question, which the later word asks anew.
 */
function replacedLines(db: LocalDb, lane: string, lineId: string): string[] {
  const [refused] = db.all<{ id: string; replaces: string | null }>(
    `SELECT id, CASE WHEN rule IS NOT '${CORRECTED_ELSEWHERE_RULE}' THEN variables ->> '$.replacesLineId' END AS replaces
      FROM outbox_command WHERE order_id = ? AND kind = 'addWorkProduct' AND state IN ('flagged', 'discarded')
        AND CASE WHEN json_valid(variables) THEN variables ->> '$.input.id' END = ?`,
    [lane, lineId],
  );
  if (!refused) return [lineId];
  discardCommandsWith(db, [refused.id], 'corrected since');
  return refused.replaces ? [lineId, ...replacedLines(db, lane, refused.replaces)] : [lineId];
}

/** Whoever corrects the very line that they were asked about has answered. */
function settleQuestions(db: LocalDb, { id, orderId }: QueuedCommand, replaced: readonly string[]): void {
  const questions = db.all<{ id: string }>(
    `SELECT id FROM outbox_command WHERE order_id = ? AND id <> ? AND state = 'flagged' AND rule = '${CORRECTED_ELSEWHERE_RULE}'
      AND json_valid(variables) AND variables ->> '$.replacesLineId' IN (SELECT value FROM json_each(?))`,
    [orderId, id, JSON.stringify(replaced)],
  );
  discardCommandsWith(
    db,
    questions.map((question) => question.id),
    'corrected since',
  );
}
