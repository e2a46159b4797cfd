import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { activeTxForPos, cardTxById, recentTxs, unknownTxs, type CardTxState } from './card-tx';
import { abort, beginCardTx, markAwaitingResult, markSent, markUnknown, recoverOnBoot, settle } from './card-tx-moves';
import { resolveUnknownByOperator, resolveUnknownFromTerminal } from './resolve-unknown';

let db: LocalDb;
beforeEach(() => void (db = openTillDb(':memory:')));
afterEach(() => void vi.useRealTimers());

const APPROVED = { outcome: 'approved', resultCode: '00', stan: '000007', terminalId: '12345678' } as const;
const DECLINED = { outcome: 'declined', resultCode: '01' } as const;
const UNREADABLE = { outcome: 'unknown', resultCode: '09', stan: '000007' } as const;

function begin(posId = 'pos'): string {
  const begun = beginCardTx(db, { posId, orderId: 'order', amountCents: 1250 });
  if (!begun.ok) throw new Error(begun.reason);
  return begun.tx.id;
}

const ROADS: Record<CardTxState, (id: string) => unknown> = {
  preparing: () => {},
  sent: (id) => markSent(db, id),
  awaiting_result: (id) => [markSent(db, id), markAwaitingResult(db, id)],
  approved: (id) => [markSent(db, id), settle(db, id, APPROVED)],
  declined: (id) => [markSent(db, id), settle(db, id, DECLINED)],
  aborted: (id) => abort(db, id),
  unknown: (id) => [markSent(db, id), markUnknown(db, id, 'connection_lost')],
};

function txIn(state: CardTxState, posId?: string): string {
  const id = begin(posId);
  ROADS[state](id);
  expect(cardTxById(db, id)!.state).toBe(state);
  return id;
}

describe('a terminal takes one charge at a time', () => {
  it.each(['preparing', 'sent', 'awaiting_result'] as const)('and is busy while one is %s', (state) => {
    const id = txIn(state);
    const request = { posId: 'pos', orderId: null, amountCents: 1 };
    expect(beginCardTx(db, request)).toMatchObject({ ok: false, reason: 'terminal_busy', blockedBy: { id } });
    expect(beginCardTx(db, { ...request, posId: 'other' }).ok).toBe(true);
  });

  it.each(['approved', 'declined', 'aborted', 'unknown'] as const)('but not with one that is %s', (state) => {
    txIn(state);
    expect(activeTxForPos(db, 'pos')).toBeNull();
    begin();
  });

  it.each([0, -1, 12.5])('and none of %d cents', (amountCents) => {
    expect(() => beginCardTx(db, { posId: 'pos', orderId: null, amountCents })).toThrow('positive integer');
    expect(recentTxs(db, 1)).toEqual([]);
  });
});

it.each<[CardTxState, string, (id: string) => string, CardTxState, object]>([
  ['preparing', 'an approval', (id) => settle(db, id, APPROVED), 'preparing', { stan: null }],
  ['approved', 'the same approval', (id) => settle(db, id, APPROVED), 'approved', {}],
  ['declined', 'an approval', (id) => settle(db, id, APPROVED), 'declined', { stan: null }],
  [
    'sent',
    'no clear answer',
    (id) => settle(db, id, UNREADABLE),
    'unknown',
    { stan: '000007', resolvedBy: null, unknownReason: 'unreadable_response' },
  ],
  [
    'unknown',
    'the cloud’s answer',
    (id) => settle(db, id, APPROVED, 'server'),
    'approved',
    { resolvedBy: 'server', unknownReason: 'connection_lost' },
  ],
  ['preparing', 'a stop', (id) => abort(db, id, 'unreachable'), 'aborted', { declineReason: 'unreachable' }],
  [
    'sent',
    'a stop',
    (id) => abort(db, id, 'aborted'),
    'unknown',
    // Nobody has declined anything yet.
    { unknownReason: 'aborted_after_send', declineReason: null },
  ],
  ['awaiting_result', 'a stop', (id) => abort(db, id), 'unknown', { unknownReason: 'aborted_after_ack' }],
  ['unknown', 'a stop', (id) => abort(db, id), 'unknown', { unknownReason: 'connection_lost' }],
  [
    'unknown',
    'a person’s answer',
    (id) => resolveUnknownByOperator(db, id, 'declined'),
    'declined',
    { resolvedBy: 'operator' },
  ],
  [
    'approved',
    'a person’s answer',
    (id) => resolveUnknownByOperator(db, id, 'declined'),
    'approved',
    { resolvedBy: 'terminal' },
  ],
])('a charge that is %s, after %s', (from, _event, happens, to, facts) => {
  const id = txIn(from);
  happens(id);
  expect(cardTxById(db, id)).toMatchObject({ ...facts, state: to });
});

it('a start leaves nothing in flight', () => {
  const ids = [txIn('preparing', 'a'), txIn('sent', 'b'), txIn('awaiting_result', 'c')];
  txIn('approved', 'd');
  expect(recoverOnBoot(db)).toEqual({ movedToUnknown: 3 });
  expect(recoverOnBoot(db)).toEqual({ movedToUnknown: 0 });
  expect(unknownTxs(db)).toMatchObject(ids.map((id) => ({ id, unknownReason: 'app_restart' })));
});

describe('the terminal’s last result', () => {
  function unclear(): string {
    const id = begin();
    markSent(db, id);
    settle(db, id, UNREADABLE);
    return id;
  }

  it('closes the charge that it is about', () => {
    const id = unclear();
    expect(resolveUnknownFromTerminal(db, id, APPROVED)).toBe('resolved');
    expect(cardTxById(db, id)).toMatchObject({ state: 'approved', resultCode: '00', resolvedBy: 'terminal_query' });
  });

  it.each<[string, (id: string) => unknown, object]>([
    ['inconclusive', () => {}, { outcome: 'unknown' }],
    ['not_last_tx', () => txIn('aborted'), {}],
    ['terminal_mismatch', (id) => db.run(`UPDATE card_tx SET terminal_id = '1' WHERE id = ?`, [id]), {}],
    ['unproven', (id) => db.run('UPDATE card_tx SET stan = NULL WHERE id = ?', [id]), {}],
    ['stan_mismatch', () => {}, { stan: null }],
  ])('proves nothing: %s', (verdict, happens, answer) => {
    const id = unclear();
    happens(id);
    expect(resolveUnknownFromTerminal(db, id, { ...APPROVED, ...answer })).toBe(verdict);
    expect(cardTxById(db, id)!.state).toBe('unknown');
  });

  it('proves nothing where the terminal has begun to count anew, or the till’s clock went back', () => {
    txIn('approved');
    expect(resolveUnknownFromTerminal(db, unclear(), APPROVED)).toBe('stan_mismatch');
    const before = unclear();
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 3_600_000 });
    txIn('declined');
    expect(resolveUnknownFromTerminal(db, before, APPROVED)).toBe('not_last_tx');
  });
});

it('lists what waits for an answer first, and what can be read', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const old = txIn('unknown');
  const [odd, newest] = [txIn('approved'), txIn('declined')];
  db.run(`UPDATE card_tx SET state = 'lost' WHERE id = ?`, [odd]);
  expect(recentTxs(db, 3).map(({ id }) => id)).toEqual([old, newest]);
});
