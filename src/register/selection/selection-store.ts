import { currentLineId } from '../../sync/cloud-ids/line-renames';

/**
 * The order lines that the operator has selected on one register, in the order in which they were tapped. A line that the
 * cloud renames stays selected.
 */
export interface SelectionStore {
  get(): readonly string[];
  /** For the ids of a drawing, which may be older than the cloud's. */
  has(id: string): boolean;
  /** Selects the lines, or lets them go when all of them are selected. Answers the new selection. */
  toggle(ids: readonly string[]): readonly string[];
  clear(): void;
  /** Lets go of every line that isn't among `ids`. */
  retain(ids: ReadonlySet<string>): void;
  subscribe(listener: () => void): () => void;
}

const NOTHING: readonly string[] = [];

export function createSelectionStore(): SelectionStore {
  let selected = NOTHING;
  const listeners = new Set<() => void>();

  function select(ids: readonly string[]): readonly string[] {
    selected = ids.length > 0 ? ids : NOTHING;
    for (const listener of listeners) listener();
    return selected;
  }

  function get(): readonly string[] {
    if (selected.some((id) => currentLineId(id) !== id)) selected = selected.map(currentLineId);
    return selected;
  }

  return {
    get,
    has: (id) => get().includes(currentLineId(id)),
    toggle(drawnIds) {
      const ids = drawnIds.map(currentLineId);
      const added = ids.filter((id) => !get().includes(id));
      return select(added.length > 0 ? [...selected, ...added] : selected.filter((id) => !ids.includes(id)));
    },
    clear() {
      if (selected.length > 0) select(NOTHING);
    },
    retain(ids) {
      const kept = get().filter((id) => ids.has(id));
      if (kept.length < selected.length) select(kept);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
