import type { ServerOrder } from '../../../api/operations/orders/orders';
import { isLive } from '../../../domain/order-lines/order-item';
import { log } from '../../../platform/log';
import { newId } from '../../../platform/random/new-id';
import { renameLine } from '../../cloud-ids/line-id-adoption';
import { rememberLineRenames } from '../../cloud-ids/line-renames';
import { commandRecord } from '../../outbox/commands/command-record';
import { sendAs, standRightBehind } from '../../outbox/queue/command-moves';
import { enqueue } from '../../outbox/queue/enqueue';
import { pendingKinds } from '../../outbox/queue/outbox-queries';
import { changesOf, dishAsFreeLine } from '../refusals/mending/dish-as-free-line';
import type { Accepted, AnswerReading } from './accepted';
import { readOrderAnswer } from './order-answer';

export const readDishAnswer: AnswerReading = (accepted) =>
  keepPriceSeen(accepted) ? 'sent' : readOrderAnswer(accepted);

/**
 * The office has raised the price since guests saw it, and they have paid and left: the dish makes way for a line at the old
 * one, before their payment leaves. False when the price is still as they saw it.
 */
function keepPriceSeen({ db, command, answer }: Accepted): boolean {
  const { orderId, occurredAt } = command;
  if (orderId === null || !pendingKinds(db, orderId).includes('recordPayment')) return false;
  const free = dishAsFreeLine(db, command);
  // Whoever changed its price or its options here has yet to tell the cloud.
  if (free === null || changesOf(db, free).length > 0) return false;
  const { id, locationId } = free;
  const sold = (answer as unknown as ServerOrder).items?.find((line) => line.id === id);
  if (!sold) return false;
  const cents = [sold, ...sold.modifiers]
    .filter(isLive)
    .reduce((sum, line) => sum + line.unitPriceCents * line.quantity, 0);
  if (cents <= free.unitPriceCents * free.quantity) return false;

  const rename = { from: id, to: newId() };
  const text = 'sync: prezzo salito dopo la vendita, la riga resta a quello visto dal cliente';
  log.warn(text, { id, cents });
  db.transaction(() => {
    renameLine(db, orderId, rename);
    sendAs(db, command, { id: newId(), kind: 'removeOrderItem', variables: { id, locationId } }, text);
    const instead = commandRecord('addFreeOrderItem', orderId, occurredAt, { ...free, id: rename.to });
    enqueue(db, instead);
    standRightBehind(db, command, instead.id);
  });
  rememberLineRenames([rename]);
  return true;
}
