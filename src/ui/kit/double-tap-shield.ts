import { useEffect, useState } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';

export const DOUBLE_TAP_MS = 300;

/**
 * Keeps taps off what has just come up under a finger: the second half of a double tap was meant for what stood there
 * before. `shown` names what stands there now; at first nothing counts as new unless `before` says what was there.
 */
export function useDoubleTapShield(shown: string | null, before = shown): ViewStyle | undefined {
  const [last, setLast] = useState({ shown: before, isNew: false });
  if (last.shown !== shown) setLast({ shown, isNew: true });
  useEffect(() => {
    if (!last.isNew) return;
    const timer = setTimeout(() => setLast({ shown: last.shown, isNew: false }), DOUBLE_TAP_MS);
    return () => clearTimeout(timer);
  }, [last]);
  return last.isNew ? styles.shielded : undefined;
}

const styles = StyleSheet.create({ shielded: { pointerEvents: 'none' } });
