let tail: Promise<unknown> = Promise.resolve();
let inFlight = 0;

/** Catalogue downloads run one after another: two would mix what they write. One that fails doesn't stop the next. */
export function withCatalogLock<T>(task: () => Promise<T>): Promise<T> {
  inFlight += 1;
  const run = tail.then(task).finally(() => void (inFlight -= 1));
  tail = run.catch(() => {});
  return run;
}

/** True while a download runs or waits for its turn. */
export const catalogSyncBusy = () => inFlight > 0;
