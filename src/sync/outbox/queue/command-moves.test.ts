import { beforeAll, beforeEach, expect, it } from 'vitest';
import { loadAtRestKey } from '../../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../../platform/key-store/index.node';
import type { LocalDb } from '../../../store/local-db';
import { newTillDb } from '../../../store/orders/order-fixtures';
import * as moves from './command-moves';
import type { CommandState } from './command-state';
import { queued } from './outbox-fixture';
import { laneCompanions, readCommand } from './outbox-queries';

let db: LocalDb;
beforeAll(() => loadAtRestKey(memoryKeyStore()));
beforeEach(() => void (db = newTillDb()));

const read = (id: string) => readCommand(db, id)!;
const ruleOf = (id: string) => db.all<{ rule: string }>('SELECT rule FROM outbox_command WHERE id = ?', [id])[0]!.rule;

const STATES: CommandState[] = ['pending', 'sending', 'done', 'flagged', 'parked', 'discarded'];
const QUEUED: CommandState[] = ['pending', 'sending'];

it.each<[operation: string, from: CommandState[], to: CommandState, move: (id: string) => void]>([
  ['markSending', QUEUED, 'sending', (id) => moves.markSending(db, id)],
  ['markDone', QUEUED, 'done', (id) => moves.markDone(db, id)],
  ['markDoneWithNotice', QUEUED, 'done', (id) => moves.markDoneWithNotice(db, id, 'no paper')],
  ['markRetry', QUEUED, 'pending', (id) => moves.markRetry(db, id, 'error')],
  ['markRetryWithoutField', QUEUED, 'pending', (id) => moves.markRetryWithoutField(db, id, 'field', 'error')],
  ['markUnanswered', QUEUED, 'pending', (id) => moves.markUnanswered(db, id, 'error')],
  ['requeueInterruptedSend', ['sending'], 'pending', (id) => moves.requeueInterruptedSend(db, id, 'error')],
  ['flag', QUEUED, 'flagged', (id) => moves.flag(db, id, 'error')],
  ['park', QUEUED, 'parked', (id) => moves.park(db, id, 'error')],
  ['retryFlagged', ['flagged'], 'pending', (id) => moves.retryFlagged(db, id)],
  ['discardFlagged', ['flagged'], 'discarded', (id) => moves.discardFlagged(db, id)],
  ['autoDiscardFlagged', ['flagged'], 'discarded', (id) => moves.autoDiscardFlagged(db, id, 'too old')],
  ['reviseUnsent', ['pending', 'flagged'], 'pending', (id) => moves.reviseUnsent(db, id, {})],
])('%s moves a command from %j to %s, and never one that was settled meanwhile', (operation, from, to, move) => {
  for (const state of STATES) {
    const id = queued(db, 'order', { state });
    const before = read(id);
    if (from.includes(state)) {
      move(id);
      expect(read(id).state).toBe(to);
    } else {
      const nothingMoved = `${operation}: no queued command with id ${id} in the outbox (absent, or already done/flagged)`;
      expect(() => move(id)).toThrow(nothingMoved);
      expect(read(id)).toEqual(before);
    }
  }
});

it('counts answered attempts and interrupted sends apart', () => {
  const id = queued(db, 'order');
  const counts = () => [read(id).attempts, read(id).interruptedSends];
  const interrupt = () => {
    moves.markSending(db, id);
    moves.requeueInterruptedSend(db, id, 'cut off');
  };
  interrupt();
  interrupt();
  expect(counts()).toEqual([0, 2]);
  moves.markRetry(db, id, 'refused');
  expect(counts()).toEqual([1, 0]);
  interrupt();
  moves.markUnanswered(db, id, 'no network');
  expect(counts()).toEqual([1, 0]);
  moves.flag(db, id, 'refused', 'order_not_open');
  moves.retryFlagged(db, id);
  expect(read(id)).toMatchObject({ attempts: 0, interruptedSends: 0, lastError: null });
  expect(ruleOf(id)).toBeNull();
});

it('keeps the rule of a parked command until it is given another, but not that of a flagged one', () => {
  const parked = queued(db, 'order', { rule: 'earlier' });
  moves.park(db, parked, 'error');
  expect(ruleOf(parked)).toBe('earlier');
  const flagged = queued(db, 'order', { rule: 'earlier' });
  moves.flag(db, flagged, 'error');
  expect(ruleOf(flagged)).toBeNull();
});

it("lets go of the signer's token as soon as the command can't leave with it", () => {
  const signed = () => queued(db, 'order', { signerToken: 'the token' });
  const tokenAfter = (...steps: ((db: LocalDb, id: string, error: string) => void)[]) => {
    const id = signed();
    for (const step of steps) step(db, id, 'error');
    return read(id).signerToken;
  };
  expect(db.all('SELECT signer_token FROM outbox_command WHERE id = ?', [signed()])).not.toEqual([
    { signer_token: 'the token' },
  ]);
  expect(tokenAfter(moves.markSending, moves.markRetry)).toBe('the token');
  expect(tokenAfter(moves.park, moves.resumeParked)).toBe('the token');
  expect(tokenAfter(moves.markDone)).toBeNull();
  expect(tokenAfter(moves.markDoneWithNotice)).toBeNull();
  expect(tokenAfter(moves.flag)).toBe('');
  // Whoever sends it again signs for it.
  expect(tokenAfter(moves.flag, moves.retryFlagged)).toBeNull();
  expect(tokenAfter(moves.flag, moves.discardFlagged)).toBeNull();
  expect(tokenAfter((_db, id) => moves.discardCommandsWith(db, [id], 'folded'))).toBeNull();

  const unsigned = queued(db, 'order');
  moves.flag(db, unsigned, 'error');
  expect(read(unsigned).signerToken).toBeNull();
});

it.each([
  ['permission_missing', null, null],
  ['invalid_quantity', 'marta', 'luca'],
])('sends again what was refused with %s as approved by %s and done by %s', (rule, signerUserId, actorUserId) => {
  const id = queued(db, 'order', { state: 'flagged', rule, signerUserId: 'marta', actorUserId: 'luca' });
  moves.retryFlagged(db, id);
  expect(read(id)).toMatchObject({ state: 'pending', signerUserId, actorUserId });
});

it('says less, or something else, with a command that has not left', () => {
  const id = queued(db, 'order', { variables: { id: 'line', courseItemId: 'course', note: 'senza "courseItemId"' } });
  moves.markRetryWithoutField(db, id, 'courseItemId', 'unknown field');
  expect(read(id)).toMatchObject({ variables: '{"id":"line","note":"senza \\"courseItemId\\""}', attempts: 1 });
  moves.reviseUnsent(db, id, { id: 'line' });
  expect(read(id)).toMatchObject({ variables: '{"id":"line"}', attempts: 0, lastError: null });
});

it('takes along from a lane what it announced, and nothing that is under way', () => {
  const refused = queued(db, 'order', { kind: 'addOrderItem', state: 'flagged' });
  const along = [queued(db, 'order'), queued(db, 'order', { state: 'flagged' })];
  const kept = [
    queued(db, 'order', { state: 'sending' }),
    queued(db, 'order', { state: 'parked' }),
    queued(db, 'order', { kind: 'recordPayment' }),
  ];
  queued(db, 'order', { state: 'done' });
  queued(db, 'other order');

  const kinds = new Set(['addOrderItem']);
  expect(laneCompanions(db, refused, 'order', kinds)).toEqual({ along: 2, kept: 3 });
  expect(laneCompanions(db, refused, 'order', new Set())).toEqual({ along: 0, kept: 5 });
  expect(moves.discardLaneWith(db, refused, 'order', new Set(), 'gone')).toBe(0);
  expect(moves.discardLaneWith(db, refused, 'order', kinds, 'gone')).toBe(2);
  expect(along.map((id) => read(id).state)).toEqual(['discarded', 'discarded']);
  expect([refused, ...kept].map((id) => read(id).state)).toEqual(['flagged', 'sending', 'parked', 'pending']);
});

it('resumes field work by itself, and everything that is parked at a sign-in', () => {
  const lanes = ['work:w1', 'work:w2', 'scan:s', 'payment', null];
  const ids = lanes.map((lane) => queued(db, lane, { state: 'parked', rule: 'why' }));
  expect(moves.resumeParkedLanes(db, ['work:w1', 'work:w3'])).toBe(1);
  expect(moves.resumeParkedWork(db)).toBe(2);
  expect(moves.resumeParked(db)).toBe(2);
  expect(ids.map((id) => [read(id).state, ruleOf(id)])).toEqual(Array(5).fill(['pending', 'why']));
});
