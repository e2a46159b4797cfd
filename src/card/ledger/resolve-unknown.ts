/*
 * Settles a charge left in the state unknown, on the word of an operator or on the terminal's own
 * last result. Both ways go through moveCardTx, handing it a decision that returns a verdict, with
 * changes to write only when that verdict is resolved. The terminal's way first has doubtAbout
 * rule out that the result belongs to another charge.
 */
import type { LocalDb } from '../../store/local-db';
import type { CardTx } from './card-tx';
import { factsOf, moveCardTx, type TerminalOutcome } from './card-tx-moves';

/** Somebody has read the terminal's receipt. */
export const resolveUnknownByOperator = (db: LocalDb, id: string, outcome: 'approved' | 'declined') =>
  moveCardTx<'not_unknown' | 'resolved'>(db, id, ({ state }, now) =>
    state === 'unknown'
      ? { verdict: 'resolved', changes: { state: outcome, resolvedBy: 'operator', resolvedAt: now } }
      : { verdict: 'not_unknown' },
  );

export type TerminalQueryVerdict =
  | 'inconclusive'
  | 'not_last_tx'
  | 'not_unknown'
  | 'resolved'
  | 'stan_mismatch'
  | 'terminal_mismatch'
  | 'unproven';

/** Takes the terminal's last result for this charge's only where nothing else can be meant. */
export const resolveUnknownFromTerminal = (db: LocalDb, id: string, answer: TerminalOutcome) =>
  moveCardTx<TerminalQueryVerdict>(db, id, (tx, now) => {
    if (tx.state !== 'unknown') return { verdict: 'not_unknown' };
    const { outcome } = answer;
    if (outcome === 'unknown') return { verdict: 'inconclusive' };
    const doubt = doubtAbout(db, tx, answer);
    if (doubt) return { verdict: doubt };
    const changes = { ...factsOf(tx, answer), state: outcome, resolvedBy: 'terminal_query', resolvedAt: now } as const;
    return { verdict: 'resolved', changes };
  });

function doubtAbout(db: LocalDb, tx: CardTx, { terminalId, stan }: TerminalOutcome): TerminalQueryVerdict | null {
  const others = (which: string, value: string) =>
    db.all(`SELECT 1 FROM card_tx WHERE pos_id = ? AND id <> ? AND ${which} LIMIT 1`, [tx.posId, tx.id, value]).length >
    0;
  // By the order of the rows: the clock may have been set back in between.
  if (others('rowid > (SELECT rowid FROM card_tx WHERE id = ?)', tx.id)) return 'not_last_tx';
  if (tx.terminalId && terminalId && tx.terminalId !== terminalId) return 'terminal_mismatch';
  // Without a stan on the row nothing ties the answer to this charge, even when it is the last
  // one.
  if (tx.stan === null) return 'unproven';
  // A stan shared with another row of the same terminal proves nothing: if two rows carry 57, an
  // answer with 57 is still a mismatch.
  return tx.stan !== stan || others('stan = ?', tx.stan) ? 'stan_mismatch' : null;
}
