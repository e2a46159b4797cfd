import { useRef } from 'react';
import type { LayoutChangeEvent, ScrollViewInstance } from 'react-native';
import { spacing } from '../../../ui/kit/theme';

interface Place {
  top: number;
  /** What it stands in, unless that is the page itself. */
  parent?: string;
}

/** Remembers where the parts of a page stand, and scrolls to them. */
export function useJumps() {
  const scroll = useRef<ScrollViewInstance>(null);
  const places = useRef(new Map<string, Place>());

  const placed =
    (name: string, parent?: string) =>
    ({ nativeEvent }: LayoutChangeEvent): void =>
      void places.current.set(name, { top: nativeEvent.layout.y, parent });

  const topOf = (name: string): number => {
    const { top = 0, parent } = places.current.get(name) ?? {};
    return parent ? top + topOf(parent) : top;
  };

  function jumpTo(name: string): void {
    if (!places.current.has(name)) return;
    scroll.current?.scrollTo({ y: Math.max(0, topOf(name) - spacing.sm), animated: true });
  }

  return { scroll, placed, jumpTo };
}
