import {
  AddFreeOrderItemDocument,
  RemoveOrderItemDocument,
  type ServerOrder,
} from '../../../api/operations/orders/orders';
import { serverAnswered } from '../../../api/graphql-executor';
import type { JsonObject } from '../../../domain/json';
import { isLive } from '../../../domain/order-lines/order-item';
import { log } from '../../../platform/log';
import { renameLine } from '../../cloud-ids/line-id-adoption';
import { rememberLineRenames } from '../../cloud-ids/line-renames';
import { siblingId } from '../../cloud-ids/sibling-id';
import { pendingKinds } from '../../outbox/queue/outbox-queries';
import { changesOf, dishAsFreeLine } from '../refusals/mending/dish-as-free-line';
import type { Accepted, AnswerReading } from './accepted';
import { readOrderAnswer } from './order-answer';

export const readDishAnswer: AnswerReading = async (accepted) =>
  readOrderAnswer({ ...accepted, answer: (await atPriceSeen(accepted)) ?? accepted.answer });

/**
 * The office has raised the price since guests saw it, and they have paid and left: the dish makes way for a line at the old
 * one. Whatever breaks off here begins again with the dish, and the cloud remembers how far it came.
 */
async function atPriceSeen({ sender, db, command, answer }: Accepted): Promise<JsonObject | null> {
  const { id: commandId, orderId } = command;
  if (orderId === null || !pendingKinds(db, orderId).includes('recordPayment')) return null;
  const free = dishAsFreeLine(db, command);
  // Whoever changed its price or its options here has yet to tell the cloud.
  if (free === null || changesOf(db, free).length > 0) return null;
  const sold = (answer as unknown as ServerOrder).items?.find(({ id }) => id === free.id);
  if (!sold) return null;
  const cents = [sold, ...sold.modifiers]
    .filter(isLive)
    .reduce((sum, line) => sum + line.unitPriceCents * line.quantity, 0);
  if (cents <= free.unitPriceCents * free.quantity) return null;

  const withId = (place: number) => ({ headers: { 'x-command-id': siblingId(commandId, place) } });
  const { id, locationId } = free;
  const lineId = siblingId(id, 1);
  log.warn('sync: prezzo salito dopo la vendita, la riga resta a quello visto dal cliente', { id, cents });
  try {
    await sender.execute(RemoveOrderItemDocument, { input: { id, locationId } } as never, withId(1));
  } catch (error) {
    if (!serverAnswered(error)) throw error;
    return null;
  }
  const data = await sender.execute(AddFreeOrderItemDocument, { input: { ...free, id: lineId } } as never, withId(2));
  db.transaction(() => renameLine(db, orderId, { from: id, to: lineId }));
  rememberLineRenames([{ from: id, to: lineId }]);
  return (data as JsonObject).addFreeOrderItem as JsonObject;
}
