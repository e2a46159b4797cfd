import type { KeypadBlock, KeypadMode } from '../../domain/register/keypad';
import { Observed } from '../../platform/observed';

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

export type KeypadConfirmStore = Observed<KeypadConfirmState | null>;

export const createKeypadConfirmStore = (): KeypadConfirmStore => new Observed<KeypadConfirmState | null>(null);
