import { log } from '../../../platform/log';

/** Tells the log once why something isn't asked, and again when the reason changes or has been gone. */
export function createSkippedProbes() {
  const lastReasons = new Map<string, string>();
  /** Null when it was asked. */
  return (name: string, reason: string | null): void => {
    if (reason === null) return void lastReasons.delete(name);
    if (lastReasons.get(name) === reason) return;
    lastReasons.set(name, reason);
    log.info('sonda saltata', name, reason);
  };
}
