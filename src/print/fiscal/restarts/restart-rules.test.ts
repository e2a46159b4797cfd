import { expect, it } from 'vitest';
import type { RtCounters } from '../../../printers/fiscal/readings/records';
import { fiscalDateOfReading, quickVerdict } from './quick-verdict';
import { nextThreshold, restartDecision } from './restart-rules';

it('spreads the restarts of a till’s printers', () => {
  const thresholds = (count: number) => Array.from({ length: count }, (_, at) => nextThreshold(200, 100, at, count));
  expect([1, 2, 3].map(thresholds)).toEqual([[200], [200, 250], [200, 233, 267]]);
});

const NOW = 1_000_000_000;
const MINUTE = 60_000;

it.each<[why: string, decision: string, completed: number, facts: Partial<Parameters<typeof restartDecision>[0]>]>([
  ['it isn’t due', 'no', 199, {}],
  ['nobody waits', 'now', 200, {}],
  ['guests wait', 'later', 200, { groupWaiting: 1 }],
  ['another takes the work', 'now', 200, { groupWaiting: 1, otherOpenReady: true }],
  ['it can wait no longer', 'now', 250, { groupWaiting: 1 }],
  ['another is restarting', 'later', 250, { otherRestartingSince: NOW - MINUTE }],
  ['another never came back', 'now', 200, { otherRestartingSince: NOW - 2 * MINUTE }],
  ['another began by a clock that was wrong', 'now', 200, { otherRestartingSince: NOW + MINUTE }],
  ['it has rested since', 'no', 250, { now: NOW + 61 * MINUTE }],
])('restarts a printer or not because %s: %s', (_why, decision, completed, facts) => {
  const quiet = { groupWaiting: 0, otherOpenReady: false, otherRestartingSince: null };
  const state = { completed, lastPrintAt: NOW, threshold: 200 };
  expect(restartDecision({ state, now: NOW, decayMinutes: 60, ...quiet, ...facts })).toBe(decision);
});

const BASE: RtCounters = {
  zNumber: 13,
  closures: 12,
  lastDoc: 40,
  count: 40,
  totalCents: 90_000,
  voidCents: 500,
  refundCents: 0,
  needsClosure: false,
  rtDateTime: '2026-03-05T21:10:00',
  serialNumber: '99MEY012345',
};
const ONE_MORE = { lastDoc: 41, count: 41, totalCents: 91_700 };

it.each<[what: string, verdict: string, now: Partial<RtCounters>]>([
  ['nothing has moved', 'not_emitted', { rtDateTime: '2026-03-05T21:12:00' }],
  ['there is one receipt more', 'emitted', ONE_MORE],
  ['there is another amount', 'unknown', { ...ONE_MORE, totalCents: 91_600 }],
  ['something was voided as well', 'unknown', { ...ONE_MORE, voidCents: 900 }],
  ['the day was closed', 'unknown', { closures: 13, zNumber: 14, lastDoc: 0, count: 0, totalCents: 0, voidCents: 0 }],
  ['it is the next day', 'unknown', { ...ONE_MORE, rtDateTime: '2026-03-06T00:01:00' }],
])('tells by a printer’s counters what became of a receipt when %s', (_what, verdict, now) => {
  expect(quickVerdict(BASE, { ...BASE, ...now }, 1700)).toBe(verdict);
});

it('dates a document by the printer’s clock', () => {
  expect([BASE, { rtDateTime: '5/3/26' }].map(fiscalDateOfReading)).toEqual(['05032026', null]);
});
