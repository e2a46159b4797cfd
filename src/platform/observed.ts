/** A value that is kept outside the screens, and tells whoever follows it when it is another. */
export class Observed<Value> {
  private value: Value;
  private readonly listeners = new Set<() => void>();

  constructor(value: Value) {
    this.value = value;
  }

  readonly get = (): Value => this.value;

  readonly set = (value: Value): void => {
    this.value = value;
    for (const listener of this.listeners) listener();
  };

  /** For a record: what isn't named stays. */
  readonly patch = (changes: Partial<Value>): void => this.set({ ...this.value, ...changes });

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };
}
