import { pause } from '../../platform/pause';
import { steadyNow } from '../../platform/steady-clock';

/** Long work, written so that it can be interrupted at each `yield`. */
export type Pausable<T> = Generator<void, T, void>;

export function atOnce<T>(work: Pausable<T>): T {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

const SLICE_MS = 8;

/**
 * Somebody is typing an order while the menu arrives: between slices of work, touches and frames get their turn. They
 * also get it before the first and after the last, since the caller may have a long step of its own on either side.
 */
export async function betweenFrames<T>(work: Pausable<T>): Promise<T> {
  let step: IteratorResult<void, T>;
  do {
    await nextTurn();
    const sliceEnd = steadyNow() + SLICE_MS;
    do step = work.next();
    while (!step.done && steadyNow() < sliceEnd);
  } while (!step.done);
  await nextTurn();
  return step.value;
}

const nextTurn = () => pause(0);
