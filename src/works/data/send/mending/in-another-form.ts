import type { JsonObject } from '../../../../domain/json';
import type { Mending, Refused } from '../refused';
import { readWorkOf } from './read-work';

/**
 * Whoever corrects a service puts a new line in its place. What was done for the old one goes to the line of the same
 * product. Hours that have none any more stay on no service: another one has another price, and the office has to hear of it.
 */
export async function inAnotherForm(refused: Refused): Promise<Mending> {
  const { kind, variables } = refused.command;
  const said = JSON.parse(variables) as { input: JsonObject };
  const lineId = said.input.workProductId;
  const { now, known } = await readWorkOf(refused);
  if (!now || typeof lineId !== 'string') return null;
  const productId = known?.lines.find(({ id }) => id === lineId)?.productId ?? addedProduct(refused, lineId);
  const sameProduct = now.lines.find((line) => line.id === lineId || (line.productId ?? '') === productId);
  const isHours = kind === 'addWorkSegment' || kind === 'updateWorkSegment';
  const standing = isHours
    ? sameProduct?.hourly && sameProduct.id
    : (sameProduct?.id ?? now.expectedAssets.find(({ assetId }) => assetId === said.input.assetId)?.workProductId);
  // The line is there: something else is wrong.
  if (standing === lineId) return null;
  const isOnNoService = !standing && kind === 'addWorkSegment' && { isOnNoService: true };
  return { sendAs: { ...said, ...isOnNoService, input: { ...said.input, workProductId: standing || undefined } } };
}

/** Of a line that was added here and corrected since. */
const addedProduct = ({ db, command }: Refused, lineId: string): string | null =>
  db.all<{ productId: string }>(
    `SELECT variables ->> '$.input.productId' AS productId FROM outbox_command
      WHERE order_id = ? AND kind = 'addWorkProduct' AND json_valid(variables) AND variables ->> '$.input.id' = ?`,
    [command.orderId, lineId],
  )[0]?.productId ?? null;
