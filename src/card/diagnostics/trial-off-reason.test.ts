import { expect, it } from 'vitest';
import { TERMINAL, tillWithCardTerminal } from '../card-fixtures';
import { trialOffReason } from './trial-off-reason';

it('tries no terminal but the one that this till charges', () => {
  const db = tillWithCardTerminal();
  expect(trialOffReason(db, TERMINAL, null)).toBeNull();
  expect(trialOffReason(db, { id: 'in the other room' }, null)).toMatch('dopo aver confermato la sua cassa');
});
