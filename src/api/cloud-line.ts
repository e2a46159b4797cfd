/** Null until the cloud was tried for the first time. */
let isUp: boolean | null = null;
const watchers = new Set<(isUp: boolean) => void>();
const returnListeners = new Set<() => void>();

/** Several connections come back one after the other: that is one return. */
const SETTLE_MS = 1000;
let returning: ReturnType<typeof setTimeout> | undefined;

/** Every exchange with the cloud tells how it went. */
export function noteCloudLine(reached: boolean): void {
  if (reached === isUp) return;
  const isReturn = reached && isUp === false;
  isUp = reached;
  for (const watcher of Array.from(watchers)) watcher(reached);
  if (isReturn) noteCloudReturn();
}

/** Nobody says again what the cloud has said while one of its connections was down. */
export function noteCloudReturn(): void {
  returning ??= setTimeout(() => {
    returning = undefined;
    for (const listener of Array.from(returnListeners)) listener();
  }, SETTLE_MS);
}

export const isCloudUp = (): boolean | null => isUp;

/** Tells whether the cloud can be reached each time that this changes. Answers how to stop it. */
export function watchCloudLine(watcher: (isUp: boolean) => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/** Calls the listener when the cloud is there again: whatever was missed meanwhile has to be asked for. */
export function onCloudReturn(listener: () => void): () => void {
  returnListeners.add(listener);
  return () => void returnListeners.delete(listener);
}

const newsListeners = new Set<() => void>();

/** Something has changed in the cloud, as another device says whom the cloud tells such things. */
export function noteCloudNews(): void {
  for (const listener of Array.from(newsListeners)) listener();
}

export function onCloudNews(listener: () => void): () => void {
  newsListeners.add(listener);
  return () => void newsListeners.delete(listener);
}

const refusalListeners = new Set<() => void>();

/** The cloud has refused something for want of a right that this device believed in. */
export function noteRightRefused(): void {
  for (const listener of Array.from(refusalListeners)) listener();
}

export function onRightRefused(listener: () => void): () => void {
  refusalListeners.add(listener);
  return () => void refusalListeners.delete(listener);
}
