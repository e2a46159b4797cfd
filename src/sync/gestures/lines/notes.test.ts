import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItem } from '../../../store/orders/work-order-item';
import { rememberLineRenames } from '../../cloud-ids/line-renames';
import { queuedGestures } from '../gesture-fixtures';
import { doSetItemNote } from './notes';

it('notes something on a line until the kitchen has it', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'new');
  addItem(db, 'order', 'fired', { status: 'fired' });
  addItem(db, 'order', 'deleted', { status: 'deleted' });
  doSetItemNote(db, 'new', 'senza aglio');
  expect(readItem(db, 'new')?.note).toBe('senza aglio');
  expect(() => doSetItemNote(db, 'fired', '')).toThrow('Row fired is fired, not new: the comanda is already printed');
  expect(() => doSetItemNote(db, 'deleted', '')).toThrow('Row deleted is already deleted: nothing left to change');
  expect(() => doSetItemNote(db, 'gone', '')).toThrow(
    'No local row gone: the till cannot act on a row it does not hold',
  );
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'updateOrderItem', id: 'new', locationId: 'trattoria', note: 'senza aglio' },
  ]);
});

it('finds a line that the cloud has renamed under whichever name it stands here', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  rememberLineRenames([
    { from: 'soup', to: 'cloud-soup' },
    { from: 'tart', to: 'cloud-tart' },
  ]);
  // A mother till that has yet to hear of it tells of the soup as before.
  for (const id of ['soup', 'cloud-tart']) addItem(db, 'order', id);
  for (const id of ['soup', 'tart']) doSetItemNote(db, id, 'senza aglio');
  expect(['soup', 'cloud-tart'].map((id) => readItem(db, id)?.note)).toEqual(['senza aglio', 'senza aglio']);
});
