import { expect, test } from 'vitest';
import { expandedRow } from './expanded-row';

test('an alert that somebody reads stays open whatever comes up beside it', () => {
  let open: string | null = null;
  const opened = ['card offline', 'card', 'card offline', 'offline', 'card offline'].map((ids) => {
    open = expandedRow(
      ids.split(' ').map((id) => ({ id })),
      open,
    );
    return open;
  });
  expect(opened).toEqual([null, 'card', 'card', 'offline', 'offline']);
});
