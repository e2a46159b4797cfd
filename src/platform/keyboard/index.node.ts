import type { KeyboardPhase } from './keyboard';

export function onKeyboard(_phase: KeyboardPhase, _listener: () => void): () => void {
  return () => {};
}
