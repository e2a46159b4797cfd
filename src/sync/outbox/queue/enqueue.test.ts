import { expect, it, vi } from 'vitest';
import { newTillDb } from '../../../store/orders/order-fixtures';
import { noteOrdersTouched, subscribeOrdersTouched } from '../orders-touched';
import { withSigner } from './enqueue';
import { queued } from './outbox-fixture';

it('signs what is done with an approval, and nothing after it', () => {
  const db = newTillDb();
  const signerOf = (id: string) =>
    db.all<{ signer: string }>('SELECT signer_user_id AS signer FROM outbox_command WHERE id = ?', [id])[0]!.signer;
  withSigner('manager', () => {
    expect(() =>
      withSigner('owner', () => {
        expect(signerOf(queued(db, 'order'))).toBe('owner');
        throw new Error('the gesture failed');
      }),
    ).toThrow();
    expect(signerOf(queued(db, 'order'))).toBe('manager');
    expect(signerOf(queued(db, 'order', { signerUserId: null }))).toBeNull();
  });
  expect(signerOf(queued(db, 'order'))).toBeNull();
});

it('tells who listens which orders were touched, but for field work, and goes on when a listener fails', () => {
  const db = newTillDb();
  const heard: string[] = [];
  const stop = [
    subscribeOrdersTouched(() => {
      throw new Error('broken listener');
    }),
    subscribeOrdersTouched((ids) => heard.push(...ids)),
  ];
  for (const lane of ['order', null, 'work:w', 'media:m', 'scan:s', 'customer']) queued(db, lane);
  expect(heard).toEqual(['order', 'customer']);
  for (const unsubscribe of stop) unsubscribe();

  const late = vi.fn();
  subscribeOrdersTouched(late)();
  noteOrdersTouched(['order']);
  expect(late).not.toHaveBeenCalled();
});
