import { beforeEach, expect, it, vi } from 'vitest';
import { askTill } from '../../../dev/cloud/devices/issues';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { setMakerReader } from '../../sync/outbox/queue/enqueue';
import { queued, type Queued } from '../../sync/outbox/queue/outbox-fixture';
import { readCommand } from '../../sync/outbox/queue/outbox-queries';
import { openTillWithCloud, type TillWithCloud } from '../../sync/send/till-fixture';
import { issueBadgeCount } from '../open-issues';
import { startIssueReporting, talkWithOffice } from './issue-reporting';
import { reportIssues, reportSettledIssues } from './report-issues';

const engine = { clearLastError: vi.fn(), kick: vi.fn() };

let till: TillWithCloud;
let db: LocalDb;
let order: string;
beforeEach(() => {
  vi.clearAllMocks();
  till = openTillWithCloud();
  db = till.db;
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' });
  order = till.open();
  db.run('DELETE FROM outbox_command');
});

const meet = (device = db) => talkWithOffice(till.sender as GraphqlExecutor, device, engine);
const stuck = (command: Queued = {}) => queued(db, order, { state: 'flagged', rule: 'invalid_quantity', ...command });
const issues = () => [...till.cloud.state.deviceIssues];
const answers = () => issues().map(({ lastAnswer }) => lastAnswer?.outcome);

let asked = 0;
const ask = (action: 'discard' | 'retry') => {
  for (const { id } of issues()) askTill(till.cloud.state, id, action, `request ${++asked}`);
};

it('does what the office answers, and says how it went', async () => {
  const dish = stuck();
  const closing = stuck({ kind: 'closeOrder', occurredAt: '2026-03-01T12:00:01.000Z' });
  await meet();
  expect(issues()).toMatchObject([{ lane: { behind: 1 } }, { lane: { behind: 1 } }]);
  expect(issueBadgeCount(db)).toBe(2);

  ask('discard');
  await meet();
  expect([dish, closing].map((id) => readCommand(db, id)!.state)).toEqual(['discarded', 'flagged']);
  expect(answers()).toEqual(['discarded', 'refused']);
  expect(issues().map(({ settledAt }) => settledAt !== null)).toEqual([true, false]);
  expect(engine.kick).toHaveBeenCalledOnce();
  expect(issueBadgeCount(db)).toBe(1);
});

it('sends again in the name of whoever did it, and says once that it got stuck again', async () => {
  setMakerReader(() => 'luca');
  const command = stuck();
  setMakerReader(() => 'marta');
  await meet();
  ask('retry');
  await meet();
  setMakerReader(() => null);
  expect(readCommand(db, command)).toMatchObject({ state: 'pending', madeByUserId: 'luca' });
  expect(answers()).toEqual(['retried']);
  db.run(`UPDATE outbox_command SET state = 'flagged'`);
  await meet();
  expect(answers()).toEqual(['retry_failed', undefined]);
  till.calls.length = 0;
  await meet();
  expect(till.calls.map(({ operation }) => operation)).not.toContain('AnswerDeviceIssueRequest');
});

it('does a request once, however often its answer gets lost, and lets no refused answer hold up the next', async () => {
  stuck();
  stuck();
  await meet();
  ask('discard');
  till.faults.next({ kind: 'refused', code: 'CONFLICT' }, 'AnswerDeviceIssueRequest');
  till.faults.next({ kind: 'cut' }, 'AnswerDeviceIssueRequest');
  await meet();
  expect(answers()).toEqual([undefined, undefined]);
  // An operator has the next gesture of the order in the queue by then.
  stuck();
  till.faults.next({ kind: 'refused', code: 'CONFLICT' }, 'AnswerDeviceIssueRequest');
  const sent = till.calls.length;
  await meet();
  const retold = till.calls.slice(sent).filter(({ operation }) => operation === 'AnswerDeviceIssueRequest');
  expect(retold.map(({ input }) => input.outcome)).toEqual(['discarded', 'discarded']);
  expect(engine.kick).toHaveBeenCalledOnce();
});

it('leaves to the till what the till reported, on a handheld that is asked the same', async () => {
  const command = stuck();
  await meet();
  ask('retry');
  const handheld = openTillDb(':memory:');
  writeSessionChoice(handheld, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu', mode: 'handheld' });
  await meet(handheld);
  expect(answers()).toEqual([undefined]);
  await meet();
  expect(readCommand(db, command)!.state).toBe('pending');
  expect(answers()).toEqual(['retried']);
});

it('does what the office asks of a till that the device is no more, and answers in its name', async () => {
  const command = stuck();
  await meet();
  ask('discard');
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-2', menuId: 'menu' });
  await meet();
  expect(readCommand(db, command)!.state).toBe('discarded');
  expect(answers()).toEqual(['discarded']);
});

it('closes an issue where it was reported, and tells nobody else of its order', async () => {
  const command = stuck();
  await meet();
  db.run(`INSERT INTO catalog_entity (kind, id, location_id, payload, synced_at)
    VALUES ('terminal', 'porto-cassa-1', 'porto', '{}', '')`);
  writeSessionChoice(db, { locationId: 'monte', terminalId: 'monte-cassa-1', menuId: 'menu' });
  stuck();
  db.run(`UPDATE outbox_command SET state = 'done' WHERE id = ?`, [command]);
  till.calls.length = 0;
  await meet();
  expect(till.calls.map(({ operation }) => operation)).not.toContain('ReportDeviceIssues');
  expect(issues()).toMatchObject([{ locationId: 'porto', settledAt: expect.any(String) }]);
});

it('has on the badge what the cloud holds open, though nobody could ask the cloud since', async () => {
  await meet();
  stuck();
  till.faults.next({ kind: 'cut' }, 'PosOpenDeviceIssues');
  await meet();
  expect(issues()).toHaveLength(1);
  expect(issueBadgeCount(db)).toBe(1);

  db.run(`UPDATE outbox_command SET state = 'done'`);
  till.faults.next({ kind: 'cut' }, 'PosOpenDeviceIssues');
  await meet();
  expect(issueBadgeCount(db)).toBe(0);
});

it('counts an issue once that is told twice at the same time, as when the line comes back', async () => {
  const executor = till.sender as GraphqlExecutor;
  await meet();
  const [dish] = [stuck(), stuck()];
  await Promise.all([reportIssues(executor, db), reportIssues(executor, db)]);
  expect(issueBadgeCount(db)).toBe(2);
  db.run(`UPDATE outbox_command SET state = 'done' WHERE id = ?`, [dish]);
  await Promise.all([reportSettledIssues(executor, db), reportSettledIssues(executor, db)]);
  expect(issueBadgeCount(db)).toBe(1);
});

it('goes on after the batch that was the last to arrive', async () => {
  for (let index = 0; index < 450; index++) stuck();
  till.faults.next({ kind: 'lost' }, 'ReportDeviceIssues');
  const report = () => reportIssues(till.sender as GraphqlExecutor, db);
  expect(await report()).toEqual({ pending: 450, reported: 0, batches: 0, interrupted: true });
  expect(await report()).toEqual({ pending: 450, reported: 450, batches: 3, interrupted: false });
  expect(issues()).toHaveLength(450);
});

it.each([
  ['CONFLICT', { pending: 3, reported: 2, batches: 2, interrupted: false }],
  ['PERMISSION_DENIED', { pending: 3, reported: 0, batches: 0, interrupted: true }],
])('after %s reports what the cloud takes', async (code, summary) => {
  for (let index = 0; index < 3; index++) stuck();
  // All of them together, and then the first.
  for (let times = 0; times < 2; times++) till.faults.next({ kind: 'refused', code }, 'ReportDeviceIssues');
  expect(await reportIssues(till.sender as GraphqlExecutor, db)).toEqual(summary);
  expect(issues()).toHaveLength(summary.reported);
});

it('never talks to the office twice at once, and goes on after a round that failed', async () => {
  const rounds: ((error?: unknown) => void)[] = [];
  let comeBack = () => {};
  const stop = startIssueReporting({
    report: () => new Promise((_done, fail) => rounds.push(fail)),
    onForeground: (listener) => {
      comeBack = listener;
      return () => {};
    },
  });
  comeBack();
  expect(rounds).toHaveLength(1);
  rounds[0]!(new Error('no such table'));
  await new Promise(setImmediate);
  comeBack();
  expect(rounds).toHaveLength(2);
  stop();
  rounds[1]!();
  await new Promise(setImmediate);
  comeBack();
  expect(rounds).toHaveLength(2);
});
