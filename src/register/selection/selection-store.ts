/** The order lines that the operator has selected on one register, in the order in which they were tapped. */
export interface SelectionStore {
  get(): readonly string[];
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

  return {
    get: () => selected,
    toggle(ids) {
      const added = ids.filter((id) => !selected.includes(id));
      return select(added.length > 0 ? [...selected, ...added] : selected.filter((id) => !ids.includes(id)));
    },
    clear() {
      if (selected.length > 0) select(NOTHING);
    },
    retain(ids) {
      const kept = selected.filter((id) => ids.has(id));
      if (kept.length < selected.length) select(kept);
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
