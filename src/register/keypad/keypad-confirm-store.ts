import type { KeypadBlock, KeypadMode } from '../../domain/register/keypad';

/** What the keypad has typed under the mode in force, and whether it can be applied. */
export interface KeypadConfirmState {
  mode: KeypadMode | null;
  glyph: string | null;
  displayText: string | null;
  digits: string;
  canConfirm: boolean;
  block: KeypadBlock | null;
  /** Why there is nothing to apply it to yet. */
  offText: string | null;
  /** The same function for the keypad's life: it applies what is typed when it is called. */
  confirm(): void;
}

export interface KeypadConfirmStore {
  get(): KeypadConfirmState | null;
  set(state: KeypadConfirmState | null): void;
  subscribe(listener: () => void): () => void;
}

export function createKeypadConfirmStore(): KeypadConfirmStore {
  let current: KeypadConfirmState | null = null;
  const listeners = new Set<() => void>();
  return {
    get: () => current,
    set(state) {
      if (state === current) return;
      current = state;
      for (const listener of listeners) listener();
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
