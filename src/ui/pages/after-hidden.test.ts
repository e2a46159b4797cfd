import { expect, test } from 'vitest';
import { createAfterHidden } from './after-hidden';

test('where windows must close first, only the last wish is granted, and once', () => {
  const done: string[] = [];
  const { run, onHidden } = createAfterHidden(true);
  run(() => done.push('first'));
  run(() => done.push('last'));
  expect(done).toEqual([]);
  onHidden();
  onHidden();
  expect(done).toEqual(['last']);
});
