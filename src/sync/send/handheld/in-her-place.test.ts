/*
 * Checks which gestures `tellInHerPlace` puts back in the queue when a mother till is gone, and
 * what they carry when they are told again.
 */
import { expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { writeSessionChoice } from '../../../store/settings/session-choice';
import { notePrinted } from '../../outbox/queue/command-moves';
import { queued } from '../../outbox/queue/outbox-fixture';
import { readCommand } from '../../outbox/queue/outbox-queries';
import { inputOf } from '../../outbox/queue/queued-command';
import { markTakenByMother } from '../../snapshots/taken-by-mother';
import { tellInHerPlace } from './in-her-place';

it('has nobody print again what the mother till has printed, and everything that she had left to others', () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const db = newTillDb();
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'cassa-1', menuId: 'menu', mode: 'handheld' });
  // With no sign of the order in the cloud, the opening itself counts as missing. It is the first
  // of the three, so all that follows comes back too: the answer is 3.
  addOrder(db, 'order', { serverUpdatedAt: null });
  const taken = (['createOrder', 'submitOrder', 'submitOrder'] as const).map((kind) =>
    queued(db, 'order', { kind, state: 'done' }),
  );
  for (const id of taken) markTakenByMother(db, id);
  notePrinted(db, taken[1]!);
  expect(tellInHerPlace(db, 'order')).toBe(3);
  // The mark goes to the one submit that she printed; the other comes back without it and still
  // has to be printed.
  const printed = taken.map((id) => 'printedByTerminal' in inputOf<object>(readCommand(db, id)!));
  expect(printed).toEqual([false, true, false]);
});

it('leads nobody back to a table that they have left since', () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  const db = newTillDb();
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'cassa-1', menuId: 'menu', mode: 'handheld' });
  addOrder(db, 'order');
  // She took the move to table 2, and the one to table 3 came later: telling the first again would
  // undo the second.
  const [first] = ['table-2', 'table-3'].map((tableId) =>
    queued(db, 'order', { kind: 'moveOrderToTable', state: 'done', variables: { tableId } }),
  );
  markTakenByMother(db, first!);
  expect(tellInHerPlace(db, 'order')).toBe(0);
});
