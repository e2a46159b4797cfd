import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { setLinkState } from '../link-state';
import { subscribeOrdersTouched } from '../outbox/orders-touched';
import { FULL_PULL_EVERY, PULL_INTERVAL_MS, startOpenOrdersPull, type OpenOrdersPullDeps } from './open-orders-pull';

const START = Date.parse('2026-03-01T19:00:00.000Z');
const at = (ms: number) => new Date(START + ms).toISOString();
const SETTLED_AT_LAST = 'settled since before the start';
const RESULT = { applied: ['applied'], skipped: [], closed: ['closed'], serverTime: 'cloud time' };

/** What the loop asked for since it was last looked at. */
const pulls: string[] = [];
const seen = () => pulls.splice(0);
const settle = () => vi.advanceTimersByTimeAsync(0);

let pending: number;
let canLeave: boolean;
let reached: boolean[];
let comeToFront: () => void;
let fingerLifted: () => void;
let tellStatus: (status: { pending: number }) => void;
let stop: () => void;

const pulled = async (name: string) => (pulls.push(name), RESULT);

function start(deps: Partial<OpenOrdersPullDeps> = {}): void {
  stop = startOpenOrdersPull({
    engine: {
      status: () => ({ pending }),
      subscribe: (listener) => ((tellStatus = listener), () => (tellStatus = () => {})),
      noteServerReached: (online) => void reached.push(online),
    },
    pull: () => pulled('full'),
    pullChanged: (since) => pulled(`changed since ${since}`),
    settledBeforeStart: () => 'before the start',
    pullSettled: (since) => pulled(`settled since ${since}`),
    whenQuiet: async () => {},
    onForeground: (listener) => ((comeToFront = listener), () => {}),
    hasSendableWork: () => canLeave,
    hasGivenUpSince: () => false,
    now: Date.now,
    ...deps,
  });
}

function queueHas(commands: number): void {
  pending = commands;
  tellStatus({ pending });
}

beforeEach(() => {
  vi.useFakeTimers({ now: START });
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
  [pending, canLeave, reached] = [0, true, []];
  seen();
});
afterEach(() => {
  stop();
  setLinkState('server');
  vi.useRealTimers();
});

it('reads what changed every two minutes, and everything once an hour', async () => {
  start();
  await settle();
  expect(seen()).toEqual(['full', SETTLED_AT_LAST]);
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS);
  expect(seen()).toEqual(['changed since cloud time', `settled since ${at(0)}`]);
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS * (FULL_PULL_EVERY - 1));
  const later = seen().filter((pull) => !pull.startsWith('settled'));
  expect(later.map((pull) => pull.split(' ')[0])).toEqual([...Array(FULL_PULL_EVERY - 2).fill('changed'), 'full']);
});

it('reads everything again after a pull that did not see the end', async () => {
  start({ pull: async () => ({ ...(await pulled('full')), serverTime: null }) });
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS);
  expect(seen().filter((pull) => !pull.startsWith('settled'))).toEqual(['full', 'full']);
});

it('lets the queue drain first, then reads what became of it, and then what it had put off', async () => {
  pending = 3;
  start({ whenQuiet: () => new Promise((resolve) => (fingerLifted = resolve)) });
  await settle();
  expect(seen()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1000);
  queueHas(0);
  await settle();
  expect(seen()).toEqual([SETTLED_AT_LAST]);
  fingerLifted();
  await settle();
  expect(seen()).toEqual(['full', `settled since ${at(1000)}`]);
});

it('reads what a drain settled as soon as no pull is in its way, and until it has succeeded', async () => {
  const answers: ((error?: Error) => void)[] = [];
  const answered = (name: string) => {
    void pulled(name);
    return new Promise<typeof RESULT>((resolve, reject) =>
      answers.push((error) => (error ? reject(error) : resolve(RESULT))),
    );
  };
  const drain = () => [1, 0].forEach(queueHas);
  const answer = async (error?: Error) => {
    answers.shift()!(error);
    await vi.advanceTimersByTimeAsync(1000);
    return seen();
  };
  start({ pull: () => answered('full'), pullSettled: (since) => answered(`settled since ${since}`) });
  drain();
  expect(seen()).toEqual(['full']);
  expect(await answer()).toEqual([SETTLED_AT_LAST]);
  drain();
  expect(await answer()).toEqual([`settled since ${at(0)}`]);
  expect(await answer(new TypeError('Network request failed'))).toEqual([]);
  drain();
  expect(seen()).toEqual([`settled since ${at(0)}`]);
  expect(await answer()).toEqual([]);
  drain();
  expect(seen()).toEqual([`settled since ${at(3000)}`]);
});

it('does not wait for a queue that is stuck', async () => {
  [pending, canLeave] = [2, false];
  start();
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS * 14);
  expect(seen().filter((pull) => !pull.startsWith('settled'))).toHaveLength(15);
  expect(log.warn).toHaveBeenCalledTimes(2);
});

it('reads everything when somebody comes back to the till, but not under their fingers', async () => {
  start({ whenQuiet: () => new Promise((resolve) => (fingerLifted = resolve)) });
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS);
  seen();
  comeToFront();
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS);
  expect(seen()).toEqual([]);
  fingerLifted();
  await settle();
  expect(seen()[0]).toBe('full');
});

it('leaves a handheld to its mother till, and catches up when that has gone', async () => {
  setLinkState('mother');
  start();
  queueHas(1);
  queueHas(0);
  comeToFront();
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS);
  expect(seen()).toEqual([]);
  setLinkState('none');
  await settle();
  expect(seen()).toEqual(['full', SETTLED_AT_LAST]);
});

it.each([
  { error: new GraphqlRequestError('refused', { serverAnswered: true }), online: true },
  { error: new TypeError('Network request failed'), online: false },
])('tells the engine whether the cloud was there: $online', async ({ error, online }) => {
  start({ pull: () => Promise.reject(error) });
  await settle();
  expect(reached).toEqual([online]);
});

it('announces what has changed, and nothing any more once it was stopped', async () => {
  const touched: string[][] = [];
  const stopListening = subscribeOrdersTouched((ids) => void touched.push(ids));
  start({ pullSettled: async () => ({ applied: [], skipped: [], closed: [] }) });
  await settle();
  expect(touched.splice(0)).toEqual([['applied', 'closed']]);

  stop();
  reached = [];
  start();
  stop();
  await vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS);
  expect([seen().at(-1), touched, reached]).toEqual(['full', [], []]);
  stopListening();
});
