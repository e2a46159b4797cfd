import { useCallback, useEffect, useReducer, useRef, useState } from 'react';
import { StyleSheet, type LayoutChangeEvent, type ViewProps, type ViewStyle } from 'react-native';
import { isOwnDoing, UNSEEN_MS } from './own-tap';

export const DOUBLE_TAP_MS = 300;

/**
 * Keeps taps off what has just come up under a finger. After a tap of one's own only the second half of a double tap is
 * caught, which was meant for what stood there before; what came by itself takes none until it can have been seen. `shown`
 * names what stands there now; at first nothing counts as new unless `before` says what was there.
 */
export const useDoubleTapShield = (shown: string | null, before = shown): ViewStyle | undefined =>
  useShield(shown, before, DOUBLE_TAP_MS);

/** For what is read rather than aimed at: whoever has changed it by a tap knows what it says now, and goes on at once. */
export const useUnreadShield = (words: string): ViewStyle | undefined => useShield(words, words, 0);

/** For a part of a page that others push down, when they come once the cloud has answered. Its box takes both members. */
export function usePushedShield(): Pick<ViewProps, 'onLayout' | 'style'> {
  const top = useRef<number | null>(null);
  const [pushes, push] = useReducer((count: number) => count + 1, 0);
  const style = useUnreadShield(String(pushes));
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => {
    const { y } = nativeEvent.layout;
    if (top.current !== null && top.current !== y && !isOwnDoing()) push();
    top.current = y;
  }, []);
  return { onLayout, style };
}

function useShield(shown: string | null, before: string | null, ownMs: number): ViewStyle | undefined {
  const shieldMs = () => (isOwnDoing() ? ownMs : UNSEEN_MS);
  const [last, setLast] = useState(() => ({ shown, shieldMs: before === shown ? 0 : shieldMs() }));
  if (last.shown !== shown) setLast({ shown, shieldMs: shieldMs() });
  useEffect(() => {
    if (last.shieldMs === 0) return;
    const timer = setTimeout(() => setLast({ shown: last.shown, shieldMs: 0 }), last.shieldMs);
    return () => clearTimeout(timer);
  }, [last]);
  return last.shieldMs > 0 ? styles.shielded : undefined;
}

const NONE: ReadonlySet<string> = new Set();

/**
 * The same for a list or a menu: only the rows that have come or moved by themselves take no tap for a moment. Answers the
 * style of each row's outer box.
 */
export const useMovedRowsShield = (ids: readonly string[]) =>
  useReadAgainShield(ids.join('\n'), (joined) => joined.split('\n'));

/** For a long list, of which only a part is drawn: `idsOf` names the rows of that part. Scrolling moves none of them. */
export function useReadAgainShield<Rows>(
  rows: Rows,
  idsOf: (rows: Rows) => readonly string[],
): (id: string) => ViewStyle | undefined {
  const [last, setLast] = useState({ rows, moved: NONE });
  if (last.rows !== rows) {
    setLast({ rows, moved: isOwnDoing() ? NONE : movedRows(idsOf(last.rows), idsOf(rows)) });
  }
  useEffect(() => {
    if (last.moved.size === 0) return;
    const timer = setTimeout(() => setLast({ rows: last.rows, moved: NONE }), UNSEEN_MS);
    return () => clearTimeout(timer);
  }, [last]);
  return (id) => (last.moved.has(id) ? styles.shielded : undefined);
}

/** Those that stand where another stood, or where nothing was. */
const movedRows = (before: readonly string[], now: readonly string[]): ReadonlySet<string> =>
  new Set(now.filter((id, index) => before[index] !== id));

const styles = StyleSheet.create({ shielded: { pointerEvents: 'none' } });
