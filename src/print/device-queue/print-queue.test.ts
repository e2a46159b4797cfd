/*
 * Runs the print queue against scripted printers and checks the order in which things happen.
 * Sends, waits and failures go to one log, so a single list shows what was printed and how long a
 * lane rested in between. The answers are used up in the order of the sends, whichever printer
 * they go to, and waits end at once unless a test holds them.
 */
import { expect, it, vi } from 'vitest';
import { log as appLog } from '../../platform/log';
import type { PrinterSendFailure, PrinterSendResult } from '../../printers/transports/printer-send-result';
import type { CatalogPrinter } from '../../store/catalogue/records';
import { createPrintQueue } from './print-queue';

// The listener below throws on each completed sheet, and the queue logs that as an error; the spy
// keeps it out of the test output.
vi.spyOn(appLog, 'error').mockReturnValue();

/** Printers that answer as told, then "ok"; what happens is written down in order, a wait as its milliseconds. */
function startQueue(...answers: (PrinterSendFailure | 'ok' | 'broken')[]) {
  const log: (string | number)[] = [];
  let hold: Promise<void> | undefined;
  const queue = createPrintQueue({
    async send({ printer, draw }): Promise<PrinterSendResult> {
      log.push(`${printer.id}: ${String.fromCharCode(...draw()!)}`);
      const answer = answers.shift() ?? 'ok';
      if (answer === 'broken') throw new Error('no driver');
      return answer === 'ok' ? { ok: true } : { ok: false, reason: answer };
    },
    async sleep(ms) {
      log.push(ms);
      await hold;
    },
    onEvent(event) {
      if (event.type === 'failed') log.push(`${event.reason} at ${event.attempt}`);
      // Thrown on purpose: a lane has to go on to its next sheet all the same.
      if (event.type === 'completed') throw new Error('broken listener');
    },
  });
  const print = (printer: string, ...sheets: string[]) => {
    for (const sheet of sheets) {
      const data = Uint8Array.from(sheet, (character) => character.charCodeAt(0));
      const to = { id: printer, name: printer } as CatalogPrinter;
      queue.enqueue({ ledgerId: null, printer: to, draw: () => data, label: sheet });
    }
  };
  // A timer fires only after the promise callbacks that are ready have run, chains included, so
  // the lanes get as far as they can.
  const rest = () => new Promise((resolve) => setTimeout(resolve));
  /** Every wait from now on lasts until the answer is called. */
  const holdWaits = () => {
    let release = () => {};
    hold = new Promise((resolve) => (release = resolve));
    return () => {
      hold = undefined;
      release();
    };
  };
  return { queue, log, print, rest, holdWaits };
}

it('prints one sheet after the other, with a pause between them', async () => {
  const { log, print, rest } = startQueue();
  print('kitchen', 'A', 'B', 'C');
  await rest();
  expect(log).toEqual(['kitchen: A', 500, 'kitchen: B', 500, 'kitchen: C']);
});

// Waits double from 5000 and stop at 30,000, where the fourth would be 40,000. In the last case an
// unconfirmed send is remembered across another failure: attempt 1 is unconfirmed, 2 is
// unreachable, and the unconfirmed 3 is given up.
it.each<{ answers: (PrinterSendFailure | 'broken')[]; after: (string | number)[] }>([
  {
    answers: Array(5).fill('unreachable'),
    after: [5000, 'k: A', 10_000, 'k: A', 20_000, 'k: A', 30_000, 'k: A', 30_000, 'k: A'],
  },
  { answers: ['broken'], after: [5000, 'k: A'] },
  { answers: ['permission_denied'], after: ['permission_denied at 1'] },
  { answers: ['sent_unconfirmed'], after: [5000, 'k: A'] },
  {
    answers: ['sent_unconfirmed', 'unreachable', 'sent_unconfirmed'],
    after: [5000, 'k: A', 10_000, 'k: A', 'sent_unconfirmed at 3'],
  },
])('after $answers', async ({ answers, after }) => {
  const { log, print, rest, queue } = startQueue(...answers);
  print('k', 'A');
  await rest();
  expect(log).toEqual(['k: A', ...after]);
  expect(queue.status()).toEqual({ running: 0, pending: 0, paused: false });
});

it('goes on with the other printers while one is off, and with that one when it is told to', async () => {
  const { queue, log, print, rest, holdWaits } = startQueue('unreachable');
  const release = holdWaits();
  print('kitchen', 'A');
  print('bar', 'B');
  await rest();
  expect(log).toEqual(['kitchen: A', 'bar: B', 5000]);
  expect(queue.printers()).toMatchObject([
    { printerId: 'kitchen', pending: 1, lastOutcome: 'failed', lastReason: 'unreachable' },
    { printerId: 'bar', pending: 0, lastOutcome: 'ok', lastReason: null },
  ]);
  // Paused before the wait ends, so the kitchen lane wakes up, finds no leave to print and keeps
  // its sheet first in line.
  queue.pause();
  release();
  await rest();
  expect(log).toHaveLength(3);
  queue.resume();
  await rest();
  expect(log.slice(3)).toEqual(['kitchen: A']);
  queue.stop();
  print('kitchen', 'C');
  await rest();
  expect(log).toHaveLength(4);
});
