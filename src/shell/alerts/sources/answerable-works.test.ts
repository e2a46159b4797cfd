import { expect, test } from 'vitest';
import { openTillDb } from '../../../store/db/open-till';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { answerableLines } from './answerable-works';

test.each([
  ['a technician', ['workSelf.read'], ['today', 'queue']],
  ['a cashier who took over the till from one', ['payment.write'], ['queue']],
])('%s hears of works that they can do something about', (_, permissions, targets) => {
  const db = openTillDb(':memory:');
  writeActivePermissions(db, 'porto', permissions, '');
  const lines = [{ target: 'today' }, { target: 'queue' }] as const;
  expect(answerableLines(db, 'porto', lines).map(({ target }) => target)).toEqual(targets);
});
