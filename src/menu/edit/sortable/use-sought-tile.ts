import { useEffect, useEffectEvent, useRef } from 'react';
import type { ViewInstance } from 'react-native';
import type { ScrollPlace } from './scroll-place';

/** Brings a tile into sight when its scroller opens, with a part of what stands before it. */
export function useSoughtTile(place: ScrollPlace, before: number, isReady = true, onShown?: () => void) {
  const content = useRef<ViewInstance>(null);
  const tile = useRef<ViewInstance>(null);
  const show = useEffectEvent(() => {
    if (!content.current || !tile.current) return;
    tile.current.measureLayout(content.current, (x, y) => place.scrollTo((place.axis === 'x' ? x : y) - before));
    onShown?.();
  });
  useEffect(() => {
    if (isReady) show();
  }, [isReady]);
  return { content, tile };
}
