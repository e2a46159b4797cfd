import { onePerApp } from '../platform/app-memory';
import { msSince, thisMoment, type Moment } from '../platform/steady-clock';

const lineHere = onePerApp(() => ({
  /** Null until the cloud was tried for the first time. */
  isUp: null as boolean | null,
  watchers: new Set<(isUp: boolean) => void>(),
  returnListeners: new Set<() => void>(),
  newsListeners: new Set<() => void>(),
  refusalListeners: new Set<() => void>(),
  /** When the listeners last heard of a return, and how long it had waited until then. */
  returned: null as Moment | null,
  settleMs: 0,
  returning: undefined as ReturnType<typeof setTimeout> | undefined,
}));

/** Several connections come back one after the other: that is one return. */
const SETTLE_MS = 1000;
/**
 * Where one question always fails among others that are answered, each round of them looks like another return, and would
 * set off the next: returns that follow each other wait longer each time.
 */
const LONGEST_SETTLE_MS = 60_000;

/** Every exchange with the cloud tells how it went. */
export function noteCloudLine(reached: boolean): void {
  const line = lineHere();
  if (reached === line.isUp) return;
  const isReturn = reached && line.isUp === false;
  line.isUp = reached;
  for (const watcher of Array.from(line.watchers)) watcher(reached);
  if (isReturn) noteCloudReturn();
}

/** Nobody says again what the cloud has said while one of its connections was down. */
export function noteCloudReturn(): void {
  const line = lineHere();
  if (line.returning !== undefined) return;
  const isFirst = line.returned === null || msSince(line.returned) > LONGEST_SETTLE_MS;
  line.settleMs = isFirst ? SETTLE_MS : Math.min(2 * line.settleMs, LONGEST_SETTLE_MS);
  line.returning = setTimeout(() => {
    line.returning = undefined;
    line.returned = thisMoment();
    for (const listener of Array.from(line.returnListeners)) listener();
  }, line.settleMs);
}

export const isCloudUp = (): boolean | null => lineHere().isUp;

/** Tells whether the cloud can be reached each time that this changes. Answers how to stop it. */
export function watchCloudLine(watcher: (isUp: boolean) => void): () => void {
  const { watchers } = lineHere();
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/** Calls the listener when the cloud is there again: whatever was missed meanwhile has to be asked for. */
export function onCloudReturn(listener: () => void): () => void {
  const { returnListeners } = lineHere();
  returnListeners.add(listener);
  return () => void returnListeners.delete(listener);
}

/** Something has changed in the cloud, as another device says whom the cloud tells such things. */
export function noteCloudNews(): void {
  for (const listener of Array.from(lineHere().newsListeners)) listener();
}

export function onCloudNews(listener: () => void): () => void {
  const { newsListeners } = lineHere();
  newsListeners.add(listener);
  return () => void newsListeners.delete(listener);
}

/** The cloud has refused something for want of a right that this device believed in. */
export function noteRightRefused(): void {
  for (const listener of Array.from(lineHere().refusalListeners)) listener();
}

export function onRightRefused(listener: () => void): () => void {
  const { refusalListeners } = lineHere();
  refusalListeners.add(listener);
  return () => void refusalListeners.delete(listener);
}
