/*
 * Follows one flagged fiscal closing from the question asked before the discard to what stays
 * visible after it. The same sentence has to appear first as the consequence in that question and
 * then as the reason of a trouble, and the closing must remain among the collected issues.
 */
import { expect, it } from 'vitest';
import { newTillDb } from '../../store/orders/order-fixtures';
import { queued } from '../../sync/outbox/queue/outbox-fixture';
import { flaggedCommands } from '../../sync/outbox/queue/outbox-queries';
import { discardFlaggedGesture } from '../../sync/send/discards/discard-flagged';
import { discardScopeOf } from '../../sync/send/discards/discard-scope';
import { collectIssues } from '../collect-issues';
import { discardQuestion } from './discard-question';
import { outcomeTroubles } from './outcome-troubles';

it('says what the books lack without a fiscal closing, and leaves it to the office to see', () => {
  const db = newTillDb();
  const facts = { kind: 'recordFiscalDayClose', state: 'flagged', rule: 'fiscal_printer_not_found' } as const;
  // 22:10 UTC is 23:10 in the house's time, the hour that the pattern below expects.
  queued(db, 'fiscalclose:1', { ...facts, variables: { zNumber: '0123' }, occurredAt: '2026-03-01T22:10:00.000Z' });
  const [command] = flaggedCommands(db);
  const lost = /Su Brimel manca la chiusura fiscale 0123 del 01\/03 alle 23:10: .*L’ufficio lo legge/;
  expect(discardQuestion({ command: command!, scope: discardScopeOf(db, command!) }).consequence).toMatch(lost);

  // The command was read while it was still flagged; the expectations below are about what its
  // discard leaves behind.
  discardFlaggedGesture(db, command!);
  // Neither a guest nor a place is found for this lane, so the trouble is put down to «Cassa».
  expect(outcomeTroubles(db)).toMatchObject([{ guest: 'Cassa', why: expect.stringMatching(lost) }]);
  // Discarding ends the issue without removing it: isOver is true, while the rule and the Z number
  // can still be read.
  expect(collectIssues(db)).toMatchObject([
    {
      code: 'fiscal_printer_not_found',
      isOver: true,
      params: expect.arrayContaining([{ key: 'item', value: 'Z 0123' }]),
    },
  ]);
});
