import { scheduleOnUI } from 'react-native-worklets';
import { whenIdle } from './user-activity';

export const QUIET_MS = 3000;
export const MAX_WAIT_MS = 60_000;

let pending = false;

/**
 * Gives back the memory of a large screen that was left, once the operator pauses: a full collection stops everything
 * for a moment.
 */
export function collectGarbageSoon(): void {
  if (pending) return;
  pending = true;
  void whenIdle(QUIET_MS, MAX_WAIT_MS - QUIET_MS).then(collect);
}

function collect(): void {
  pending = false;
  globalThis.gc?.();
  // The runtime that drives the animations keeps a heap of its own.
  scheduleOnUI(() => {
    'worklet';
    globalThis.gc?.();
  });
}
