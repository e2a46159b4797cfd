/*
 * Checks against a real in-memory ledger that an operator's answer settles an unclear charge once,
 * and can't overrule an answer that was there first.
 */
import { expect, it, vi } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import { cardTxById } from '../ledger/card-tx';
import { beginCardTx, recoverOnBoot, settle } from '../ledger/card-tx-moves';
import { answerUnknownCard, askAboutUnknownCard } from './settle-unknown-card';

it('takes a person’s answer only while nobody else has one', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const db = openTillDb(':memory:');
  const unclear = () => {
    // The recovery turns the charge just begun into an unclear one. This also frees the terminal,
    // so the second call can begin another on the same one.
    const begun = beginCardTx(db, { posId: 'gone', orderId: 'order', amountCents: 1250 });
    recoverOnBoot(db);
    return begun.ok ? begun.tx.id : '';
  };
  const [paid, settled] = [unclear(), unclear()];
  expect(await askAboutUnknownCard(db, paid)).toContain('nessun terminale carta scelto');
  expect(answerUnknownCard(db, paid, 'approved')).toBeNull();
  expect(cardTxById(db, paid)).toMatchObject({ state: 'approved', resolvedBy: 'operator' });

  // The server's decline comes first, so the later "approved" is turned away and the row stays
  // declined.
  settle(db, settled, { outcome: 'declined', resultCode: 'DECLINED' }, 'server');
  expect(answerUnknownCard(db, settled, 'approved')).toBe('questa transazione non è più da chiarire.');
  expect(cardTxById(db, settled)!.state).toBe('declined');
});
