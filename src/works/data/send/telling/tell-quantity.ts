import {
  PosFieldAddWorkProductDocument,
  PosFieldRemoveWorkProductDocument,
} from '../../../../api/operations/works/field-works';
import type { FieldLine } from '../../../../domain/works/field-work';
import { messageOf } from '../../../../domain/message-of';
import { log } from '../../../../platform/log';
import type { LocalDb } from '../../../../store/local-db';
import { discardCommandsWith } from '../../../../sync/outbox/queue/command-moves';
import { readWorkOf } from '../mending/read-work';
import type { Mending, WorkSending } from '../refused';
import { withoutCommandId } from '../without-command-id';
import { NOT_FOUND_RULE, workRuleOf } from '../work-rule-of';
import { tell } from './tell';

/** Two people have corrected the same quantity. */
export const CORRECTED_ELSEWHERE_RULE = 'work_quantity_corrected_elsewhere';

/** What a command says of a line, and which one it takes the place of. */
export interface ToldQuantity {
  locationId: string;
  replacesLineId?: string;
  input: { id: string; productId: string; quantity: string };
}

/**
 * Another quantity is another line. The new one is added before the old one goes, since nobody may ever come to add it. Each
 * try begins with how the work stands: the last one may have got to any point.
 */
export async function tellQuantity(sending: WorkSending): Promise<Mending> {
  const { sender, db, command, options } = sending;
  const { locationId, replacesLineId, input } = sending.variables as unknown as ToldQuantity;
  if (!replacesLineId) return tell(sending);
  const replaced = replacedLines(db, command.orderId!, replacesLineId);
  const { now, known } = await readWorkOf(sending);
  // Somebody else's for now. What was corrected there meanwhile can be seen once it is back.
  if (!now) return { ask: sending.variables, rule: 'work_not_assigned_to_me' };

  // The line's own id makes it one, and once taken away again it has to be added anew.
  const once = withoutCommandId(options);
  const remove = (id: string) => sender.execute(PosFieldRemoveWorkProductDocument, { locationId, id }, once);
  const isThere = now.lines.some(({ id }) => id === input.id);
  const standing = now.lines.filter(({ id }) => replaced.includes(id));
  // The same product may stand on other lines, which nobody has corrected.
  const isTheirs = ({ id, productId }: FieldLine) =>
    productId === input.productId && id !== input.id && !known?.lines.some((line) => line.id === id);
  const theirs = standing.length === 0 ? now.lines.find(isTheirs) : undefined;
  if (theirs) {
    if (isThere) await remove(input.id);
    if (Number(theirs.quantity) === Number(input.quantity)) return 'came about';
    const rule = CORRECTED_ELSEWHERE_RULE;
    const reason = `${rule}: ${theirs.quantity} ${input.quantity}`;
    return { ask: { ...sending.variables, replacesLineId: theirs.id }, rule, reason };
  }

  if (!isThere) {
    await sender.execute(PosFieldAddWorkProductDocument, { locationId, input }, once).catch((error: unknown) => {
      // An earlier try has arrived just now.
      if (workRuleOf(error) !== 'work_line_id_taken') throw error;
    });
  }
  for (const { id } of standing) {
    try {
      await remove(id);
    } catch (error) {
      const rule = workRuleOf(error);
      // The next try goes on from here. A line that is taken away in between could go after that has settled for it.
      if (rule === null) throw error;
      // Somebody has been faster, and may have put theirs in its place.
      if (rule === NOT_FOUND_RULE) return tellQuantity(sending);
      await remove(input.id).catch((failure: unknown) => {
        if (workRuleOf(failure) === null) throw failure;
        log.warn('interventi: quantità corretta non ritirata, restano due righe', messageOf(failure));
      });
      throw error;
    }
  }
  return 'came about';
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
