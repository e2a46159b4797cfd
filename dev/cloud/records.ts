interface Identified {
  readonly id: string;
}

/**
 * One kind of records, by id and in the order they came. A record is never changed but replaced by another,
 * so whoever holds one keeps what it was, and a command that fails is undone by putting the old ones back.
 */
export class Records<Kept extends Identified> implements Iterable<Kept> {
  readonly #byId = new Map<string, Kept>();
  readonly #indexes = new Map<keyof Kept, Map<unknown, Set<string>>>();
  #before: Map<string, Kept | undefined> | null = null;
  readonly #watchers = new Set<() => void>();
  #tellsSoon = false;

  get(id: string | null | undefined): Kept | undefined {
    return id == null ? undefined : this.#byId.get(id);
  }

  put(record: Kept): Kept {
    this.#replace(record.id, record);
    return record;
  }

  delete(id: string): void {
    this.#replace(id, undefined);
  }

  /** The records with this value in a field. The first question about a field builds its index. */
  where<Field extends keyof Kept>(field: Field, value: Kept[Field]): Kept[] {
    return Array.from(this.#indexOf(field).get(value) ?? [], (id) => this.#byId.get(id)!);
  }

  [Symbol.iterator](): Iterator<Kept> {
    return this.#byId.values();
  }

  /** Calls the watcher after changes, once all that belongs to them is done or undone. Answers how to stop. */
  watch(watcher: () => void): () => void {
    this.#watchers.add(watcher);
    return () => void this.#watchers.delete(watcher);
  }

  get size(): number {
    return this.#byId.size;
  }

  begin(): void {
    this.#before = new Map();
  }

  end(keep: boolean): void {
    const before = this.#before!;
    this.#before = null;
    if (!keep) for (const [id, record] of before) this.#replace(id, record);
  }

  #replace(id: string, record: Kept | undefined): void {
    const old = this.#byId.get(id);
    if (this.#before && !this.#before.has(id)) this.#before.set(id, old);
    for (const [field, index] of this.#indexes) {
      if (old && record && old[field] === record[field]) continue;
      if (old) index.get(old[field])!.delete(id);
      if (record) add(index, record[field], id);
    }
    if (record) this.#byId.set(id, record);
    else this.#byId.delete(id);
    this.#tellWatchers();
  }

  /** Commands are done without a pause, so none is half done when this comes. */
  #tellWatchers(): void {
    if (this.#tellsSoon || this.#watchers.size === 0) return;
    this.#tellsSoon = true;
    queueMicrotask(() => {
      this.#tellsSoon = false;
      for (const watcher of this.#watchers) watcher();
    });
  }

  #indexOf(field: keyof Kept): Map<unknown, Set<string>> {
    let index = this.#indexes.get(field);
    if (!index) {
      index = new Map();
      for (const record of this) add(index, record[field], record.id);
      this.#indexes.set(field, index);
    }
    return index;
  }
}

function add(index: Map<unknown, Set<string>>, value: unknown, id: string): void {
  const ids = index.get(value);
  if (ids) ids.add(id);
  else index.set(value, new Set([id]));
}
