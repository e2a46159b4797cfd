/*
 * Tests the fiscal queue with printers that answer only when told to: each run is noted as it
 * starts and stays open until ends() gives its result. A fresh queue is built before each test,
 * and its dependencies read the module's variables at call time, so a test can remove a printer or
 * break the catalogue halfway.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import type { FiscalJob } from '../fiscal-job';
import { createFiscalQueue, type FiscalQueue } from './fiscal-queue';
import { FISCAL_RUN_DONE, type FiscalRunResult } from './run-result';

/** "job@printer" for each document that a printer got. */
let runs: string[];
let answers: Map<string, (result: FiscalRunResult) => void>;
let printers: string[];
let opened: string[];
let isCatalogueReadable: boolean;
let queue: FiscalQueue;
const gaveUp = vi.fn<(jobId: string, lastReason: string | null) => void>();

beforeEach(() => {
  runs = [];
  answers = new Map();
  printers = ['a', 'b'];
  opened = ['a', 'b'];
  isCatalogueReadable = true;
  gaveUp.mockReset();
  queue = createFiscalQueue({
    printers() {
      if (!isCatalogueReadable) throw new Error('disk I/O error');
      return { all: printers, of: ({ printerIds }) => printers.filter((id) => printerIds.includes(id)) };
    },
    isReachable: () => true,
    isBusy: () => false,
    mayUse: (id) => opened.includes(id),
    run(job, printerId) {
      runs.push(`${job.id}@${printerId}`);
      return new Promise((resolve) => answers.set(job.id, resolve));
    },
    onPutBack() {},
    onGiveUp: ({ id }, lastReason) => gaveUp(id, lastReason),
  });
});

const add = (id: string, printerIds = ['a'], urgentAt: string | null = null) =>
  queue.enqueue({ id, subjectId: id, kind: 'receipt', printerIds, urgentAt } as unknown as FiscalJob);

async function ends(id: string, result: FiscalRunResult = FISCAL_RUN_DONE) {
  answers.get(id)!(result);
  // A macrotask later the queue has taken in the result and started what comes next.
  await new Promise((resolve) => setTimeout(resolve, 0));
}
const offline = { status: 'offline', reason: 'spenta' } as const;

it('prints urgent documents first, by when they were asked for, and the others as they came', async () => {
  ['first', 'second', 'third', 'fourth'].forEach((id) => void add(id));
  void add('fifth', ['a'], '20:02');
  expect(queue.expedite('fourth', '20:01')).toBe(true);
  // The first time sticks, so 'fourth' stays at 20:01 and goes before 'fifth' at 20:02. 'first' is
  // already at the printer, hence the false below.
  expect(queue.expedite('fourth', '20:09')).toBe(true);
  expect(queue.expedite('first', '20:00')).toBe(false);
  for (const id of ['first', 'fourth', 'fifth', 'second']) await ends(id);
  expect(runs).toEqual(['first@a', 'fourth@a', 'fifth@a', 'second@a', 'third@a']);
});

it('takes a document to its next printer, and back only once the first is heard of again', async () => {
  const settled = vi.fn<() => void>();
  void add('dinner', ['a', 'b']).then(settled);
  await ends('dinner', offline);
  await ends('dinner', offline);
  void add('next');
  await ends('next');
  expect(runs).toEqual(['dinner@a', 'dinner@b', 'next@a']);
  queue.wake('b');
  // A document that is already known completes at once, or this await would hang. The first
  // promise stays open until the print is done.
  await add('dinner', ['a', 'b']);
  expect(settled).not.toHaveBeenCalled();
  await ends('dinner');
  expect(runs.at(-1)).toBe('dinner@b');
  expect(settled).toHaveBeenCalled();
});

it('notes for a document that is at a printer that its guest waits, and that another printer is back', async () => {
  void add('lunch', ['b']);
  void add('coffee', ['b']);
  void add('dinner', ['a', 'b']);
  // It is at printer a by now, so the urgency shows only after it comes back: it overtakes
  // 'coffee' at b.
  queue.expedite('dinner', '20:00');
  await ends('dinner', offline);
  await ends('lunch');
  // Clears a from the printers 'dinner' avoids while it is still at b, so its next failure sends
  // it to a.
  queue.wake('a');
  await ends('dinner', offline);
  expect(runs).toEqual(['lunch@b', 'dinner@a', 'dinner@b', 'dinner@a', 'coffee@b']);
});

it('gives up what no printer is left for', async () => {
  void add('unprintable', ['a', 'b']);
  for (const reason of ['senza reparto', 'senza aliquota'])
    await ends('unprintable', { status: 'not_started', reason });
  void add('busy');
  void add('orphan');
  printers = ['b'];
  // 'busy' is at a printer and no longer pending, so only 'orphan' is given up, with null since no
  // printer tried it. Printer b has to be free: with none free the queue ends its round before
  // looking for candidates.
  queue.retry();
  expect(gaveUp.mock.calls).toEqual([
    ['unprintable', 'senza aliquota'],
    ['orphan', null],
  ]);
});

it('keeps everything while it can’t tell which printers there are', () => {
  const logged = vi.spyOn(log, 'error').mockReturnValue();
  isCatalogueReadable = false;
  void add('dinner');
  expect(logged).toHaveBeenCalled();
  isCatalogueReadable = true;
  queue.retry();
  expect(runs).toEqual(['dinner@a']);
});

it('starts nothing while paused, and lets go of everything once stopped', async () => {
  void add('first');
  const waiting = add('second');
  queue.pause();
  await ends('first');
  expect(queue.status()).toEqual({ running: 0, pending: 1, paused: true });
  queue.resume();
  expect(runs).toEqual(['first@a', 'second@a']);
  const third = add('third');
  queue.stop();
  // Once stopped, an offline result settles the document instead of putting it back.
  await ends('second', offline);
  await Promise.all([waiting, third, add('fourth')]);
  expect([runs.length, queue.status().pending]).toEqual([2, 0]);
});

it('prefers the printers opened for the day, and says which others it would need', async () => {
  opened = ['b'];
  void add('anywhere', ['a', 'b']);
  void add('only here', ['a']);
  expect(runs).toEqual(['anywhere@b']);
  expect(queue.stranded()).toEqual(new Set(['a']));
  await ends('anywhere');
  // 'only here' waits while b, the only opened printer, is busy. Once b is free it goes to a,
  // though a isn't opened, because it has no opened printer to prefer.
  expect(runs).toEqual(['anywhere@b', 'only here@a']);
});
