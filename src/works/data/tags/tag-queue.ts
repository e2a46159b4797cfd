/** An asset that waits for its tag. */
export interface TagItem {
  assetId: string;
  code: string;
  /** What its tag will carry. */
  url: string;
}

/** A tag that was written. */
export interface TagMark {
  assetId: string;
  code: string;
  locked: boolean;
}

export interface TagQueue {
  items: readonly TagItem[];
  /** Where the queue stands; at its end as many as there are items. */
  index: number;
  lock: boolean;
  /** Somebody has agreed that a lock is for ever. */
  lockConfirmed: boolean;
  /** Written, while the cloud is being told. */
  pendingMark: TagMark | null;
  /** The newest first. */
  done: readonly TagMark[];
  /** Written, but the cloud doesn't know it; the newest first. */
  unmarked: readonly TagMark[];
  message: string | null;
}

export const LOCK_FAILED_TEXT = 'Tag scritto ma non bloccato: si può ancora riscrivere. Segnato come non bloccato.';
export const WRITE_FAILED_TEXT = 'Il tag non è stato scritto: tienilo fermo sul retro del telefono e riprova.';
export const MARK_FAILED_TEXT = 'Tag scritto, ma non segnato sul server: riprova con «Segna di nuovo» quando c’è rete.';

export type TagEvent =
  | { type: 'setLock'; lock: boolean }
  | { type: 'written'; locked: boolean }
  | { type: 'remarked'; assetId: string }
  | { type: 'confirmLock' | 'writeFailed' | 'marked' | 'markFailed' | 'skip' };

export const createTagQueue = (items: readonly TagItem[], lock = true): TagQueue => ({
  items,
  index: 0,
  lock,
  lockConfirmed: false,
  pendingMark: null,
  done: [],
  unmarked: [],
  message: null,
});

export const currentTag = ({ items, index }: TagQueue): TagItem | null => items[index] ?? null;

export const needsLockConfirmation = ({ lock, lockConfirmed }: Pick<TagQueue, 'lock' | 'lockConfirmed'>): boolean =>
  lock && !lockConfirmed;

type Change<Type extends TagEvent['type']> = (
  queue: TagQueue,
  event: Extract<TagEvent, { type: Type }>,
) => Partial<TagQueue> | null;

/** What each event changes; null where it has come too late to mean anything. */
const CHANGES: { [Type in TagEvent['type']]: Change<Type> } = {
  setLock: (_queue, { lock }) => ({ lock }),
  confirmLock: () => ({ lockConfirmed: true }),
  written(queue, { locked }) {
    const tag = currentTag(queue);
    if (!tag || queue.pendingMark) return null;
    const { assetId, code } = tag;
    return { pendingMark: { assetId, code, locked }, message: queue.lock && !locked ? LOCK_FAILED_TEXT : null };
  },
  writeFailed: () => ({ message: WRITE_FAILED_TEXT }),
  marked: ({ index, pendingMark, done }) =>
    pendingMark && { index: index + 1, pendingMark: null, done: [pendingMark, ...done] },
  markFailed: ({ index, pendingMark, unmarked }) =>
    pendingMark && {
      index: index + 1,
      pendingMark: null,
      unmarked: [pendingMark, ...unmarked],
      message: MARK_FAILED_TEXT,
    },
  skip: (queue) => (currentTag(queue) && !queue.pendingMark ? { index: queue.index + 1, message: null } : null),
  remarked({ unmarked, done }, { assetId }) {
    const mark = unmarked.find((one) => one.assetId === assetId);
    return mark ? { unmarked: unmarked.filter((one) => one !== mark), done: [mark, ...done], message: null } : null;
  },
};

export function reduceTagQueue(queue: TagQueue, event: TagEvent): TagQueue {
  const change = (CHANGES[event.type] as Change<TagEvent['type']>)(queue, event);
  return change ? { ...queue, ...change } : queue;
}
