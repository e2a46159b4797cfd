import type { NfcTag } from '../../../src/platform/nfc/nfc';

interface TagKind {
  url?: string | null;
  isWritable?: boolean;
  canBeLocked?: boolean;
}

export interface Tag extends NfcTag, Required<TagKind> {}

/** A phone that goes on searching finds the same tag again. */
const FOUND_AGAIN_MS = 1000;

let made = 0;

export function createTag({ url = null, isWritable = true, canBeLocked = true }: TagKind = {}): Tag {
  made += 1;
  return { serial: `04A2${made.toString(16).toUpperCase().padStart(10, '0')}`, url, isWritable, canBeLocked };
}

/** The back of a phone: at most one tag lies there at a time. */
export function createNfcField() {
  const watchers = new Set<() => void>();
  let held: Tag | null = null;

  return {
    /** Switched off, the phone feels nothing. */
    isOn: true,
    held: () => held,
    /** Until it is taken away, or another one takes its place. */
    hold(tag: Tag): void {
      held = tag;
      for (const feel of watchers) feel();
    },
    takeAway: () => void (held = null),

    watch(found: (tag: NfcTag) => void): () => void {
      const feel = () => held && found({ serial: held.serial, url: held.url });
      const again = setInterval(feel, FOUND_AGAIN_MS);
      watchers.add(feel);
      feel();
      return () => {
        clearInterval(again);
        watchers.delete(feel);
      };
    },
    async write(serial: string, url: string, lock: boolean): Promise<boolean> {
      if (held?.serial !== serial) throw new Error('il tag non è più lì');
      if (!held.isWritable && held.url === url) return true;
      if (!held.isWritable) throw new Error('il tag non si lascia scrivere');
      held.url = url;
      const isLocked = lock && held.canBeLocked;
      if (isLocked) held.isWritable = false;
      return isLocked;
    },
  };
}

export type NfcField = ReturnType<typeof createNfcField>;
