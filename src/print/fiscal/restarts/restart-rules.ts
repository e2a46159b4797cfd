import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';
import { isWithin } from '../is-within';

// A fiscal printer that has been at it for long gets slow, and in the end it hangs. A restart takes a minute: it waits for a
// quiet moment, and no two printers go at once.

export const DEFAULT_RESTART_THRESHOLD = 200;
export const DEFAULT_RESTART_WINDOW = 100;
export const DEFAULT_COUNTER_DECAY_MINUTES = 60;
/** So many documents past the threshold the restart waits no longer. */
export const RESTART_CAP_EXTRA = 50;
export const OTHER_RESTART_MAX_WAIT_MS = 120_000;

export interface RestartSettings {
  /** Documents after which a restart is due. */
  threshold: number;
  /** How far the thresholds of the till's printers are spread. */
  windowSize: number;
  /** A stretch of work ends after so long without a document. */
  decayMinutes: number;
}

export const restartSettingsOf = (
  printer?: Pick<CatalogFiscalPrinter, 'restartThreshold' | 'restartWindow' | 'counterDecayMinutes'>,
): RestartSettings => ({
  threshold: printer?.restartThreshold ?? DEFAULT_RESTART_THRESHOLD,
  windowSize: printer?.restartWindow ?? DEFAULT_RESTART_WINDOW,
  decayMinutes: printer?.counterDecayMinutes ?? DEFAULT_COUNTER_DECAY_MINUTES,
});

/** The documents of one stretch of work. */
export interface RestartCounter {
  completed: number;
  lastPrintAt: number | null;
}

/** Staggered, so that the till's printers don't come due together. */
export const nextThreshold = (threshold: number, windowSize: number, index: number, count: number): number =>
  count <= 0 ? threshold : threshold + Math.round((index * windowSize) / count);

export const hasCounterDecayed = (
  { lastPrintAt }: Pick<RestartCounter, 'lastPrintAt'>,
  now: number,
  decayMinutes = DEFAULT_COUNTER_DECAY_MINUTES,
): boolean => lastPrintAt === null || now - lastPrintAt > decayMinutes * 60_000;

type DueState = RestartCounter & { threshold: number };

export const shouldRestart = (state: DueState, now: number, decayMinutes = DEFAULT_COUNTER_DECAY_MINUTES): boolean =>
  state.completed >= state.threshold && !hasCounterDecayed(state, now, decayMinutes);

interface Situation {
  state: DueState;
  now: number;
  decayMinutes: number;
  /** Documents that wait for this printer or those that share its work. */
  groupWaiting: number;
  /** Another of them can take the work. */
  otherOpenReady: boolean;
  otherRestartingSince: number | null;
}

export function restartDecision(situation: Situation): 'now' | 'later' | 'no' {
  const { state, now, decayMinutes, groupWaiting, otherOpenReady, otherRestartingSince } = situation;
  if (!shouldRestart(state, now, decayMinutes)) return 'no';
  if (otherRestartingSince !== null && isWithin(OTHER_RESTART_MAX_WAIT_MS, otherRestartingSince, now)) return 'later';
  const isOverdue = state.completed >= state.threshold + RESTART_CAP_EXTRA;
  return isOverdue || groupWaiting === 0 || otherOpenReady ? 'now' : 'later';
}
