import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { queuedKinds } from '../../sync/gestures/gesture-fixtures';
import { beginNote, saveNote } from './order-note';

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order', { note: 'di fretta' });
});

const noteNow = () => readOrder(db, 'order')?.note;

it.each([
  { text: ' conto separato\n', note: ' conto separato\n' },
  { text: '  ', note: null },
])('saves "$text" as $note', ({ text, note }) => {
  expect(saveNote(db, 'order', { ...beginNote(db, 'order'), text })).toBeNull();
  expect(noteNow()).toBe(note);
});

it.each([
  { elsewhere: 'compleanno', written: 'allergia alle noci', text: 'compleanno\nallergia alle noci' },
  { elsewhere: 'compleanno', written: 'di fretta', text: 'compleanno' },
  { elsewhere: null, written: 'allergia alle noci', text: 'allergia alle noci' },
])('loses neither "$elsewhere" of another till nor "$written"', ({ elsewhere, written, text }) => {
  const draft = { ...beginNote(db, 'order'), text: written };
  addOrder(db, 'order', { note: elsewhere });
  const next = saveNote(db, 'order', draft)!;
  expect(next).toMatchObject({ text, error: expect.stringMatching(/^La nota è cambiata/) });
  expect([noteNow(), queuedKinds(db, 'order')]).toEqual([elsewhere, []]);
  expect(saveNote(db, 'order', next)).toBeNull();
  expect(noteNow()).toBe(text);
});

it('keeps what was written on an order that has closed meanwhile', () => {
  const draft = { ...beginNote(db, 'order'), text: 'allergia alle noci' };
  addOrder(db, 'order', { note: 'di fretta', status: 'closed' });
  expect(saveNote(db, 'order', draft)).toEqual({
    ...draft,
    error: 'Non è stato possibile salvare la nota: riprova.',
  });
});
