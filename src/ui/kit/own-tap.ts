import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';

/** Nobody sees what came up by itself and decides about it in less. */
export const UNSEEN_MS = 700;

/** Long enough for all that a tap draws in turn: while it is drawn, no timer ends. */
const DRAWN_AFTER_MS = 60;

let drawn: ReturnType<typeof setTimeout> | null = null;

function noteOwnTap(): void {
  if (drawn !== null) clearTimeout(drawn);
  drawn = setTimeout(() => {
    drawn = null;
  }, DRAWN_AFTER_MS);
}

/** Whether what changes on the screen now was asked for by whoever stands before it. */
export const isOwnDoing = (): boolean => drawn !== null;

/**
 * The same handler, which also says that somebody has asked for what it does. One that the disk doesn't take now must not end
 * the app: it can be asked for again.
 */
export const asOwnTap =
  <Given extends unknown[]>(handler: ((...given: Given) => void) | undefined) =>
  (...given: Given): void => {
    noteOwnTap();
    try {
      handler?.(...given);
    } catch (error) {
      if (!(error instanceof DiskError)) throw error;
      log.error('tocco senza effetto: disco pieno o occupato', error);
    }
  };
