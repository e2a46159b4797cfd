import { beforeEach, expect, it, vi } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { attachServerContactRecorder, noteServerDate } from '../../store/server-clock';
import { queued, type Queued } from '../outbox/queue/outbox-fixture';
import { readCommand } from '../outbox/queue/outbox-queries';
import { applyBounds } from './send-retry-limits';
import { createPruning } from './pruning';

const NOW = Date.parse('2026-03-01T12:00:00.000Z');
const DAY_MS = 86_400_000;
const ago = (ms: number) => new Date(NOW - ms).toISOString();

let db: LocalDb;
beforeEach(() => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  db = newTillDb();
});

const ruleOf = (id: string) => db.all<{ rule: string }>('SELECT rule FROM outbox_command WHERE id = ?', [id])[0]!.rule;

interface Head extends Queued {
  attempts?: number;
  interruptedSends?: number;
}

function head({ attempts = 0, interruptedSends = 0, ...command }: Head): string {
  const id = queued(db, 'order', command);
  db.run('UPDATE outbox_command SET attempts = ?, interrupted_sends = ?', [attempts, interruptedSends]);
  return id;
}

it.each<[what: string, head: Head, after: [state: string, interruptedSends: number, rule: string | null]]>([
  ['a send under way', { state: 'sending', updatedAt: ago(120_000) }, ['sending', 0, null]],
  ['a send that was cut off', { state: 'sending', updatedAt: ago(120_001) }, ['pending', 1, null]],
  [
    'the third in a row',
    { state: 'sending', updatedAt: ago(120_001), interruptedSends: 2 },
    ['flagged', 2, 'command_send_interrupted'],
  ],
  [
    'a cut-off send of an unknown kind',
    { kind: 'juggle' as never, state: 'sending', updatedAt: ago(120_001) },
    ['flagged', 0, 'command_send_interrupted'],
  ],
  ['the 20th attempt', { attempts: 19 }, ['pending', 0, null]],
  ['the 21st attempt', { attempts: 20 }, ['flagged', 0, 'command_retries_exhausted']],
])('bounds %s', (_, given, [state, interruptedSends, rule]) => {
  const id = head(given);
  const mayLeave = applyBounds(db, NOW, null).map((command) => command.id);
  expect(readCommand(db, id)).toMatchObject({ state, interruptedSends });
  expect(ruleOf(id)).toBe(rule);
  expect(mayLeave).toEqual(state === 'flagged' ? [] : [id]);
});

it('gives up what nobody has decided for a day, one gesture of a lane at a time, and at once what money waits for', () => {
  const flagged = (lane: string, updatedAt: string, command: Queued = {}) =>
    queued(db, lane, { state: 'flagged', rule: 'invalid_quantity', updatedAt, occurredAt: updatedAt, ...command });
  addOrder(db, 'old');
  const old = [flagged('old', ago(DAY_MS + 1)), flagged('old', ago(DAY_MS + 1))];
  const behind = queued(db, 'old');
  const young = flagged('young', ago(DAY_MS));
  const paid = flagged('paid', ago(DAY_MS + 1));
  const money = queued(db, 'paid', { kind: 'recordPayment' });
  const states = () => [...old, young, paid].map((id) => readCommand(db, id)!.state);

  expect(applyBounds(db, NOW, null).map(({ id }) => id)).toEqual([money]);
  expect(states()).toEqual(['discarded', 'flagged', 'flagged', 'discarded']);
  expect(applyBounds(db, NOW, null).map(({ id }) => id)).toEqual([behind, money]);
  expect(states()).toEqual(['discarded', 'discarded', 'flagged', 'discarded']);
});

it('takes nothing for old by a device clock that is days off', () => {
  const detach = attachServerContactRecorder(db);
  const hour = new Date().toISOString();
  const command = { updatedAt: hour, occurredAt: hour };
  const asked = queued(db, 'order', { state: 'flagged', rule: 'invalid_quantity', ...command });
  const done = queued(db, null, { state: 'done', ...command });
  const left = () => {
    applyBounds(db, Date.now(), null);
    createPruning(db)();
    return [asked, done].map((id) => readCommand(db, id)?.state);
  };
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 10 * DAY_MS });
  expect(left()).toEqual(['flagged', 'done']);
  noteServerDate(hour);
  expect(left()).toEqual(['flagged', 'done']);
  noteServerDate(new Date().toISOString());
  expect(left()).toEqual(['discarded', undefined]);
  vi.useRealTimers();
  detach();
});

it('forgets old commands once an hour, also when the clock was set back', () => {
  vi.useFakeTimers({ now: NOW });
  const pruneIfDue = createPruning(db);
  const hasForgottenAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    const longAgo = ago(8 * DAY_MS);
    const id = queued(db, null, { state: 'done', updatedAt: longAgo, occurredAt: longAgo });
    pruneIfDue();
    return readCommand(db, id) === undefined;
  };
  expect([0, 3_599_999].map(hasForgottenAfter)).toEqual([true, false]);
  vi.setSystemTime(NOW);
  expect(hasForgottenAfter(1)).toBe(true);
  vi.useRealTimers();
});
