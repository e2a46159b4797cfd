import { onePerApp } from '../../platform/app-memory';

const queueHere = onePerApp(() => ({ tail: Promise.resolve() as Promise<unknown>, inFlight: 0 }));

/** Catalogue downloads run one after another: two would mix what they write. One that fails doesn't stop the next. */
export function withCatalogLock<T>(task: () => Promise<T>): Promise<T> {
  const queue = queueHere();
  queue.inFlight += 1;
  const run = queue.tail.then(task).finally(() => void (queue.inFlight -= 1));
  queue.tail = run.catch(() => {});
  return run;
}

/** True while a download runs or waits for its turn. */
export const catalogSyncBusy = () => queueHere().inFlight > 0;
