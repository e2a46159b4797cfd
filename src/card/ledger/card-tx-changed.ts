import { log } from '../../platform/log';

const listeners = new Set<() => void>();

/** Answers how to stop listening. */
export function subscribeCardTxChanged(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Whoever shows charges reads them again: one of them changed outside the checkout's own road. */
export function notifyCardTxChanged(): void {
  for (const listener of Array.from(listeners)) {
    try {
      listener();
    } catch (error) {
      log.error('carta: elenco delle transazioni non riletto', error);
    }
  }
}
