import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import { DiskError } from './disk-error';

/** A busy file is free again in a moment. */
const SOON_MS = 50;
/** A full disk has to wait for somebody. */
const MOST_MS = 1000;

/**
 * For what has happened outside already, such as money that was taken: does the work again until the disk takes it. The
 * first try is over when this answers. `onWait` may say why nothing goes on.
 */
export async function onceDiskIsWell<Result>(
  work: () => Result | Promise<Result>,
  onWait: () => void = () => {},
): Promise<Result> {
  for (let pauseMs = SOON_MS; ; pauseMs = Math.min(2 * pauseMs, MOST_MS)) {
    try {
      return await work();
    } catch (error) {
      if (!(error instanceof DiskError)) throw error;
      if (pauseMs === SOON_MS) log.error('archivio: disco pieno o occupato, si riprova', error);
      else onWait();
      await pause(pauseMs);
    }
  }
}
