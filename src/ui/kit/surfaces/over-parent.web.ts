import { useLayoutEffect, useRef, type Ref } from 'react';
import type { ViewInstance } from 'react-native';

/** For a view that lies over its siblings: it takes the keyboard, and nothing behind it can be reached until it has gone. */
export function useOverParent(): Ref<ViewInstance> {
  const view = useRef<ViewInstance>(null);
  useLayoutEffect(() => {
    const over = view.current as unknown as HTMLElement;
    const before = document.activeElement as HTMLElement | null;
    const covered = [...over.parentElement!.children].filter(
      (sibling): sibling is HTMLElement => sibling !== over && sibling instanceof HTMLElement && !sibling.inert,
    );
    for (const sibling of covered) sibling.inert = true;
    over.focus();
    return () => {
      for (const sibling of covered) sibling.inert = false;
      before?.focus();
    };
  }, []);
  return view;
}
