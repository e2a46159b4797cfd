import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder } from '../../../store/orders/work-order';
import { queued, type Queued } from '../../outbox/queue/outbox-fixture';
import { flaggedCommands, readCommand } from '../../outbox/queue/outbox-queries';
import { autoDiscardFlaggedGesture, discardFlaggedGesture } from './discard-flagged';
import { discardPreviewOf, discardScopeOf } from './discard-scope';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
});

const LOST = { rule: 'order_not_found' };

it.each<[flagged: Queued, behind: Queued[], kept: Queued['kind'][], orderAfter: string]>([
  [LOST, [{}, { state: 'flagged' }, { kind: 'cancelOrder' }], [], 'canceled'],
  [{ kind: 'createOrder' }, [{}], [], 'canceled'],
  [LOST, [{}, { kind: 'closeOrder' }], ['closeOrder'], 'open'],
  [LOST, [{ kind: 'setOrderNote', state: 'parked' }], ['setOrderNote'], 'open'],
  [{ kind: 'createOrder', rule: 'command_retries_exhausted' }, [{}], ['addOrderItem'], 'open'],
  [{ kind: 'createOrder', rule: 'command_send_interrupted' }, [{}], ['addOrderItem'], 'open'],
  [{ ...LOST, kind: 'recordPayment' }, [{}], ['addOrderItem'], 'open'],
  [{ rule: 'invalid_quantity' }, [{}], ['addOrderItem'], 'open'],
])('discarding %j before %j keeps %j and leaves the order %s', (command, behind, kept, orderAfter) => {
  const id = queued(db, 'order', { ...command, state: 'flagged' });
  const others = behind.map((other) => queued(db, 'order', other));
  const [flagged] = flaggedCommands(db);
  const announced = discardScopeOf(db, flagged!);
  const preview = discardPreviewOf(db, flagged!);

  const scope = discardFlaggedGesture(db, flagged!);
  const left = others.map((other) => readCommand(db, other)!).filter(({ state }) => state !== 'discarded');
  expect(readCommand(db, id)).toMatchObject({ state: 'discarded' });
  expect(left.map(({ kind }) => kind)).toEqual(kept);
  expect(readOrder(db, 'order')).toMatchObject({ status: orderAfter });

  const takesTheOrder = announced.takesTheOrder;
  expect(scope).toEqual(announced);
  expect(scope.along).toBe(others.length - left.length);
  expect(preview).toMatchObject({ takesTheOrder, behind: others.length });
  expect(preview.kept).toEqual(takesTheOrder ? kept.map((kind) => ({ kind, count: 1 })) : []);
  expect(preview.along.reduce((sum, { count }) => sum + count, 0)).toBe(scope.along);
});

it.each(['cancelOrder', 'recordPayment'] as const)('leaves a lane with a %s in it to a person', (kind) => {
  const id = queued(db, 'order', { ...LOST, state: 'flagged' });
  const [flagged] = flaggedCommands(db);
  const other = queued(db, 'order', { kind });
  expect(autoDiscardFlaggedGesture(db, flagged!, 'too old')).toBeNull();
  db.run(`UPDATE outbox_command SET state = 'done' WHERE id = ?`, [other]);
  expect(autoDiscardFlaggedGesture(db, flagged!, 'too old')).toMatchObject({ takesTheOrder: true });
  expect(readCommand(db, id)).toMatchObject({ state: 'discarded', lastError: 'too old' });
});
