import type { TypedDigit } from './typed-digits';

type Listener = (digit: TypedDigit) => void;

const listeners: Listener[] = [];

/** What is typed on the keyboard of a till on a desk. Of several that listen, the one that came last is in front. */
export function onTypedDigit(listener: Listener): () => void {
  if (listeners.length === 0) document.addEventListener('keydown', hear);
  listeners.push(listener);
  return () => {
    listeners.splice(listeners.indexOf(listener), 1);
    if (listeners.length === 0) document.removeEventListener('keydown', hear);
  };
}

function hear({ key, target, repeat, ctrlKey, metaKey, altKey }: KeyboardEvent): void {
  const isElsewhere = target instanceof HTMLElement && target.matches('input, textarea');
  if (isElsewhere || repeat || ctrlKey || metaKey || altKey) return;
  if (/^\d$/.test(key)) listeners.at(-1)?.(key as TypedDigit);
  else if (key === 'Backspace') listeners.at(-1)?.('backspace');
}
