import type { Nfc, NfcTag } from '../../../platform/nfc/nfc';

interface Written {
  serial: string;
  url: string;
  locked: boolean;
}

const NOBODY_WAITS = 'Nobody waits for this tag any more';

/**
 * Writes one address after the other, each on a tag of its own. The phone still lies on a tag when the next address is
 * asked for, so the tag that was written last is left alone.
 */
export function createTagWriter(nfc: Pick<Nfc, 'watch' | 'write'>) {
  let last: Written | null = null;
  /** Written for somebody who had stopped waiting by then. */
  let unheard: Written | null = null;
  let writing: Promise<unknown> = Promise.resolve();
  let inReach: NfcTag | null = null;
  let felt: (() => void) | null = null;

  const isFree = ({ serial }: NfcTag, url: string) => serial !== last?.serial || url === last.url;

  function nextTagFor(url: string, signal: AbortSignal): Promise<NfcTag> {
    return new Promise((found, stopped) => {
      felt = () => {
        if (inReach && isFree(inReach, url)) found(inReach);
      };
      signal.addEventListener('abort', () => stopped(new Error(NOBODY_WAITS)));
      felt();
    });
  }

  async function writeOn(tag: NfcTag, url: string, lock: boolean): Promise<Written> {
    const locked = await nfc.write(tag, url, lock);
    last = { serial: tag.serial, url, locked };
    return last;
  }

  return {
    /** Feels for tags until this is stopped. */
    open(): () => void {
      const stop = nfc.watch((tag) => {
        inReach = tag;
        felt?.();
      });
      return () => {
        inReach = null;
        stop();
      };
    },

    /** Waits for a tag. Answers whether it is locked now; fails when it can't be written, and once nobody waits. */
    async write(url: string, lock: boolean, signal: AbortSignal): Promise<boolean> {
      await writing.catch(() => {});
      if (signal.aborted) throw new Error(NOBODY_WAITS);
      const before = unheard;
      unheard = null;
      if (before?.url === url && (before.locked || !lock)) return before.locked;
      const tag = await nextTagFor(url, signal);
      felt = null;
      const attempt = writeOn(tag, url, lock);
      writing = attempt;
      const written = await attempt;
      if (!signal.aborted) return written.locked;
      unheard = written;
      throw new Error(NOBODY_WAITS);
    },
  };
}

export type TagWriter = ReturnType<typeof createTagWriter>;
