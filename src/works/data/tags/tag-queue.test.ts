/*
 * Runs the tag queue's reducer over lists of events, without a phone or a cloud, and looks at the
 * state that comes out. One test follows three assets to the end of the queue, the other checks
 * the message that is left.
 */
import { expect, it } from 'vitest';
import { createTagQueue, LOCK_FAILED_TEXT, MARK_FAILED_TEXT, reduceTagQueue, type TagEvent } from './tag-queue';

const ITEMS = ['a', 'b', 'c'].map((assetId) => ({ assetId, code: assetId.toUpperCase(), url: assetId }));
const after = (...events: TagEvent[]) => events.reduce(reduceTagQueue, createTagQueue(ITEMS));
const codes = (marks: readonly { code: string }[]) => marks.map(({ code }) => code).join('');

it('goes from tag to tag, and keeps those in mind that the cloud wasn’t told of', () => {
  const queue = after(
    { type: 'written', locked: true },
    { type: 'skip' },
    { type: 'written', locked: false },
    { type: 'marked' },
    { type: 'written', locked: false },
    { type: 'markFailed' },
    { type: 'skip' },
    { type: 'skip' },
  );
  // A is written and marked, B written but not marked, C skipped: three steps on from 0. The first
  // `skip` and the second `written` change nothing, since A's mark is still pending, and the last
  // `skip` finds no tag left.
  expect(queue).toMatchObject({ index: 3, done: [{ assetId: 'a', locked: true }], message: null });
  expect(codes(queue.unmarked)).toBe('B');

  const told = reduceTagQueue(queue, { type: 'remarked', assetId: 'b' });
  expect([codes(told.done), codes(told.unmarked)]).toEqual(['BA', '']);
  // `toBe` asks for the same object: an event that comes too late hands back the queue itself, not
  // a copy.
  expect(reduceTagQueue(told, { type: 'remarked', assetId: 'b' })).toBe(told);
});

it.each<[string, TagEvent[], string | null]>([
  ['a lock that didn’t hold', [{ type: 'written', locked: false }, { type: 'marked' }], LOCK_FAILED_TEXT],
  [
    'no lock where none was wanted',
    [
      { type: 'setLock', lock: false },
      { type: 'written', locked: false },
    ],
    null,
  ],
  ['a cloud that wasn’t told', [{ type: 'written', locked: true }, { type: 'markFailed' }], MARK_FAILED_TEXT],
])('warns of %s', (_what, events, message) => {
  expect(after(...events).message).toBe(message);
});
