import { NativeModules } from 'react-native';
import type { RunningClock } from './running-clock';

interface NativeClock {
  elapsedRealtime(): number;
  bootCount(): number;
}

const native = NativeModules.RunningClock as NativeClock | undefined;

/** An app that was built without the module counts as a device that starts with it. */
export const runningClock: RunningClock = native
  ? { now: () => native.elapsedRealtime(), boot: String(native.bootCount()) }
  : { now: () => performance.now(), boot: `app ${Date.now()}` };
