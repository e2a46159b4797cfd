import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { noteCloudReturn } from '../../api/cloud-line';
import { GraphqlRequestError } from '../../api/graphql-executor';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { markDone, markRetry, markUnanswered } from '../outbox/queue/command-moves';
import { queued } from '../outbox/queue/outbox-fixture';
import { readCommand } from '../outbox/queue/outbox-queries';
import type { CommandSender } from '../send/command-sender';
import { sendOne } from '../send/send-one';
import { emptyTally } from '../send/send-outcome';
import { createSyncEngine } from './sync-engine';

const NOON = Date.parse('2026-03-01T12:00:00.000Z');

let db: LocalDb;
beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  db = newTillDb();
});
afterEach(() => void vi.useRealTimers());

const throttled = new GraphqlRequestError('slow down', { serverAnswered: true, code: 'THROTTLED' });

/** A cloud that does as it is told for each call in turn, and accepts everything after that. */
function cloudThat(...answers: (Error | Promise<void>)[]) {
  const asked: { id: string; atMs: number }[] = [];
  const sender: CommandSender = {
    async execute(_document: unknown, _variables: unknown, options?: { headers?: Record<string, string> }) {
      asked.push({ id: options!.headers!['x-command-id']!, atMs: Date.now() - NOON });
      const answer = await answers.shift();
      if (answer instanceof Error) throw answer;
      return { recordFiscalDayClose: { id: 'accepted' } } as never;
    },
    async sendWork(_sender, _db, { id }) {
      asked.push({ id, atMs: Date.now() - NOON });
      const answer = await answers.shift();
      (answer ? markRetry : markDone)(db, id, 'refused');
      return answer ? 'retried' : 'sent';
    },
  };
  return { engine: createSyncEngine(sender, db), asked, sentIds: () => asked.map(({ id }) => id) };
}

const closing = (lane: string, command = {}) => queued(db, lane, { kind: 'recordFiscalDayClose', ...command });
const upload = (media: string, command = {}) => queued(db, `media:${media}`, { kind: 'uploadWorkMedia', ...command });
const settle = () => vi.advanceTimersByTimeAsync(0);

describe('a started engine', () => {
  it('asks less and less often while the cloud is in trouble, and goes on at once when it is back', async () => {
    const lane = [closing('a'), closing('a')];
    const { engine, asked } = cloudThat(...Array<Error>(8).fill(throttled));
    engine.start();
    await vi.advanceTimersByTimeAsync(200_000);
    const lastAt = 1000 + 2000 + 4000 + 8000 + 16_000 + 30_000 + 30_000 + 30_000;
    expect(asked.map(({ atMs }) => atMs)).toEqual([
      0,
      1000,
      3000,
      7000,
      15_000,
      31_000,
      61_000,
      91_000,
      lastAt,
      lastAt,
    ]);
    expect(asked.at(-1)!.id).toBe(lane[1]);
    expect(engine.status()).toMatchObject({ online: true, pending: 0, lastError: null });
    expect(vi.getTimerCount()).toBe(0);
  });

  it('sends what was done in a cellar as soon as the cloud is there again, photos too', async () => {
    const [photo, report] = [upload('photo'), closing('a')];
    let isReached = false;
    const sent: string[] = [];
    const sender: CommandSender = {
      async execute(_document, _variables, options) {
        if (!isReached) throw new TypeError('Network request failed');
        sent.push(options!.headers!['x-command-id']!);
        return { recordFiscalDayClose: { id: 'accepted' } } as never;
      },
      async sendWork(_sender, _db, { id }) {
        if (isReached) sent.push(id);
        (isReached ? markDone : markUnanswered)(db, id, '');
        return isReached ? 'sent' : 'unanswered';
      },
    };
    const engine = createSyncEngine(sender, db);
    engine.start();
    await vi.advanceTimersByTimeAsync(32_000);
    isReached = true;
    noteCloudReturn();
    await vi.advanceTimersByTimeAsync(1100);
    expect(sent.toSorted()).toEqual([photo, report].toSorted());
    engine.stop();
  });

  it('leaves nothing to a person when the cloud stumbles for a minute, however busy the till is', async () => {
    const stumbled = new GraphqlRequestError('', { serverAnswered: true, code: 'INTERNAL_SERVER_ERROR' });
    const { engine } = cloudThat(...Array<Error>(1000).fill(stumbled));
    engine.start();
    for (let seconds = 0; seconds < 60; seconds += 1) {
      closing(`table ${seconds % 5}`);
      engine.kick();
      await vi.advanceTimersByTimeAsync(1000);
    }
    expect(engine.status()).toMatchObject({ pending: 60, flagged: 0 });
  });

  it('looks again every half minute at what only time or a person can move', async () => {
    closing('a', { state: 'flagged' });
    const waiting = closing('a');
    const { engine, sentIds } = cloudThat();
    engine.start();
    await settle();
    db.run(`UPDATE outbox_command SET state = 'done' WHERE state = 'flagged'`);
    await vi.advanceTimersByTimeAsync(29_999);
    expect(sentIds()).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(sentIds()).toEqual([waiting]);
  });

  it('sends what was queued during a pass right after it, and nothing once it is stopped', async () => {
    closing('a');
    const { promise: answer, resolve: answerCome } = Promise.withResolvers<void>();
    const { engine, asked } = cloudThat(answer);
    engine.start();
    await settle();
    closing('b');
    engine.kick();
    engine.kick();
    await settle();
    expect(asked).toHaveLength(1);
    engine.stop();
    answerCome();
    await settle();
    expect(asked).toHaveLength(1);
    expect(engine.status()).toMatchObject({ pending: 1 });
    expect(vi.getTimerCount()).toBe(0);

    engine.kick();
    await settle();
    expect(asked).toHaveLength(2);
  });

  it('leaves the screen its turn when a command is stopped here and taken up again, over and over', async () => {
    closing('a');
    const { engine } = cloudThat();
    let passes = 0;
    engine.setRoad(async () => {
      if ((passes += 1) === 100) engine.stop();
      return { ...emptyTally(), flagged: 1 };
    });
    engine.start();
    await vi.advanceTimersByTimeAsync(1000);
    expect(passes).toBeLessThan(50);
  });

  it('lets a command that alone goes unanswered hold up no others', async () => {
    const { engine, sentIds } = cloudThat();
    const lane = Array.from({ length: 10 }, () => closing('b'));
    const mute = closing('a');
    engine.setRoad(async (sender, till, heads) => {
      const tally = emptyTally();
      for (const head of heads) {
        if (head.id === mute) markUnanswered(till, mute, 'no answer');
        const outcome = head.id === mute ? 'unanswered' : await sendOne(sender, till, head);
        tally[outcome!] += 1;
      }
      return tally;
    });
    engine.start();
    await vi.advanceTimersByTimeAsync(5000);
    expect(sentIds()).toEqual(lane);
  });

  it('tries again after a pass that broke off', async () => {
    const id = closing('a');
    const { engine, sentIds } = cloudThat();
    const road = vi.fn(async () => Promise.reject(new Error('disk full')));
    engine.setRoad(road);
    engine.start();
    await settle();
    expect(engine.status()).toMatchObject({ lastError: 'disk full', contacted: false });
    engine.setRoad(null);
    await vi.advanceTimersByTimeAsync(1000);
    expect(sentIds()).toEqual([id]);
  });
});

describe('media', () => {
  it('go up beside the commands, and what waited for them follows at once', async () => {
    const { promise: answer, resolve: answerCome } = Promise.withResolvers<void>();
    const photo = upload('photo');
    const note = closing('a', { variables: { photo: { $media: 'photo' } } });
    const other = closing('b');
    const { engine, sentIds } = cloudThat(answer);
    engine.start();
    await settle();
    expect(sentIds().toSorted()).toEqual([photo, other].toSorted());
    // A big file may take longer than any command can.
    await vi.advanceTimersByTimeAsync(150_000);
    engine.kick();
    await settle();
    expect(readCommand(db, photo)).toMatchObject({ interruptedSends: 0 });
    answerCome();
    await settle();
    expect(sentIds().at(-1)).toBe(note);
  });

  it('wait out a line that breaks under them, while commands still go through', async () => {
    upload('photo');
    const triedAtMs: number[] = [];
    const sender: CommandSender = {
      execute: async () => ({ recordFiscalDayClose: { id: 'accepted' } }) as never,
      async sendWork(_sender, _db, { id }) {
        triedAtMs.push(Date.now() - NOON);
        await new Promise((breakOff) => setTimeout(breakOff, 500));
        markUnanswered(db, id, 'Network request failed');
        return 'unanswered';
      },
    };
    const engine = createSyncEngine(sender, db);
    engine.start();
    for (let passes = 0; passes < 50; passes += 1) {
      closing('a');
      engine.kick();
      await vi.advanceTimersByTimeAsync(100);
    }
    expect(triedAtMs).toEqual([0, 1500, 4000]);
  });

  it('wait out their own refusals, one by one', async () => {
    const refusedThrice = upload('a', { updatedAt: new Date(NOON - 1000).toISOString() });
    db.run('UPDATE outbox_command SET attempts = 3');
    const fresh = upload('b');
    const { engine, asked } = cloudThat();
    engine.start();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(asked).toEqual([
      { id: fresh, atMs: 0 },
      { id: refusedThrice, atMs: 3000 },
    ]);
  });
});

it('tells of its status only when that has changed, whatever the listeners do', async () => {
  const { engine } = cloudThat(new TypeError('Network request failed'));
  const heard: unknown[] = [];
  engine.subscribe(() => {
    throw new Error('broken listener');
  });
  engine.subscribe(({ online, contacted, pending, lastError }) => heard.push([online, contacted, pending, lastError]));
  engine.start();
  await settle();
  expect(heard).toEqual([]);

  closing('a');
  engine.kick();
  await vi.advanceTimersByTimeAsync(1000);
  engine.noteServerReached(true);
  engine.noteServerReached(false);
  expect(heard).toEqual([
    [false, true, 1, 'Network request failed'],
    [true, true, 0, null],
    [false, true, 0, null],
  ]);
});
