import type { Nfc, NfcTag } from '../../../platform/nfc/nfc';

interface Written {
  url: string;
  locked: boolean;
}

const NOBODY_WAITS = 'Nobody waits for this tag any more';

/**
 * Writes one address after the other, each on a tag of its own. The phone still lies on a tag when the next address is
 * asked for, and on its way there it passes the tags of other assets: those are left alone.
 */
export function createTagWriter(nfc: Pick<Nfc, 'watch' | 'write'>) {
  /** What each tag was given since the app started, by its serial. */
  const written = new Map<string, Written>();
  /** The addresses of assets that have their tag. */
  const inUse = new Set<string>();
  let writing: Promise<unknown> = Promise.resolve();
  let inReach: NfcTag | null = null;
  let felt: (() => void) | null = null;

  function isFree({ serial, url: found }: NfcTag, url: string): boolean {
    const carried = written.get(serial)?.url ?? found;
    return carried === null || carried === url || !inUse.has(carried);
  }

  function nextTagFor(url: string, signal: AbortSignal): Promise<NfcTag> {
    return new Promise((found, stopped) => {
      felt = () => {
        if (inReach && isFree(inReach, url)) found(inReach);
      };
      signal.addEventListener('abort', () => stopped(new Error(NOBODY_WAITS)));
      felt();
    });
  }

  async function writeOn(tag: NfcTag, url: string, lock: boolean): Promise<boolean> {
    const locked = await nfc.write(tag, url, lock);
    written.set(tag.serial, { url, locked });
    inUse.add(url);
    return locked;
  }

  return {
    /** Feels for tags until this is stopped. */
    open(addressesOnTags: readonly string[]): () => void {
      for (const url of addressesOnTags) inUse.add(url);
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
      const tag = await nextTagFor(url, signal);
      felt = null;
      // Written when nobody waited any more, or for an asset whose tag the cloud never heard of.
      const before = written.get(tag.serial);
      if (before?.url === url && (before.locked || !lock)) return before.locked;
      const attempt = writeOn(tag, url, lock);
      writing = attempt;
      const locked = await attempt;
      if (signal.aborted) throw new Error(NOBODY_WAITS);
      return locked;
    },
  };
}
