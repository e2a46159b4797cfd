/*
 * Runs payments and last-result questions against a scripted terminal on fake time, to check when
 * each exchange ends and with what. terminalSaying plays its bytes at set moments and ends the
 * connection as soon as it is closed. Each row names a moment at which the exchange must still be
 * running; within the next 250 ms it must have ended exactly once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { askLastResult, runCardPayment } from './card-exchanges';
import type { CardTerminalDeps } from './connect-over-tcp';
import { asciiBytes } from './protocol/ascii';
import { buildFrame, KEEPALIVE } from './protocol/framing';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'info').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

const CONFIG = { ip: '10.0.0.9', port: 9105, tid: '1', cashRegisterId: '1' };
const KEPT_AWAKE = Uint8Array.of(KEEPALIVE);
const SOMETHING_ELSE = buildFrame(asciiBytes('000000010X00'));
const APPROVED = buildFrame(asciiBytes('000000010E00'));
const OVERLONG = buildFrame(asciiBytes('A'.repeat(1500)));

/** A terminal that says each thing at its time after the request. */
function terminalSaying(...said: Said): CardTerminalDeps {
  // Date.now runs on the fake timers too, so the exchange and the script share one clock.
  return {
    now: Date.now,
    async connect() {
      let hear = (_bytes: Uint8Array) => {};
      let end = (_error: Error | null) => {};
      for (const [afterMs, bytes] of said) setTimeout(() => hear(bytes), afterMs);
      return {
        write: () => {},
        onData: (handler) => void (hear = handler),
        onClose: (handler) => void (end = handler),
        close: () => end(null),
      };
    },
  };
}

const pay = (deps: CardTerminalDeps) => runCardPayment(deps, { config: CONFIG, amountCents: 1 });
const ask = (deps: CardTerminalDeps) => askLastResult(deps, CONFIG);

type Said = [afterMs: number, bytes: Uint8Array][];
/**
 * A single chunk is exactly the 64 KiB an exchange may hear, so alone it doesn't pass the limit;
 * anything more does.
 */
const chatter = (afterMs: number, times: number): Said =>
  Array.from({ length: times }, () => [afterMs, new Uint8Array(64 * 1024).fill(0x41)]);

// The moments follow from the time limits: a payment waits 90,000 / 6 = 15,000 ms for a first sign
// of life, a question 5000. An answer at 300 ms ends at 550, after 250 ms of lingering, hence 549;
// one at 90,100 still replaces the failure recorded at 90,000.
it.each<[string, (deps: CardTerminalDeps) => Promise<object>, Said, number, object]>([
  ['a payment on a silent terminal', pay, [], 15_000, { reason: 'no_answer' }],
  ['a question to a silent terminal', ask, [], 5000, { reason: 'no_answer' }],
  ['a terminal that only shows it is awake', pay, [[9000, KEPT_AWAKE]], 90_000, { reason: 'no_answer' }],
  ['an answer that nobody can read', pay, [[9000, SOMETHING_ELSE]], 90_000, { reason: 'unreadable_response' }],
  [
    'an answer while hanging up',
    pay,
    [
      [9000, KEPT_AWAKE],
      [90_100, APPROVED],
    ],
    90_000,
    { kind: 'result' },
  ],
  [
    'an answer after much that says nothing',
    pay,
    [
      [100, new Uint8Array(600).fill(KEEPALIVE)],
      [200, OVERLONG],
      [300, APPROVED],
    ],
    549,
    { kind: 'result' },
  ],
  ['a terminal that never stops talking', pay, chatter(200, 1000), 199, { reason: 'unreadable_response' }],
  [
    'a terminal that never stops talking after its answer',
    pay,
    [[10, APPROVED], ...chatter(200, 1000)],
    199,
    { kind: 'result' },
  ],
])('gives up in time: %s', async (_name, run, said, afterMs, end) => {
  const ended = vi.fn();
  void run(terminalSaying(...said)).then(ended);
  await vi.advanceTimersByTimeAsync(afterMs);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(250);
  expect(ended).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(end));
  // A timer left over would mean that an exchange ended without clearing its own.
  expect(vi.getTimerCount()).toBe(0);
});
