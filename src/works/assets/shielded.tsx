import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';

/** Takes the second half of a double tap for nothing, whenever something else is `shown` than before. */
export function Shielded({ shown, children }: { shown: string; children: ReactNode }) {
  const shield = useDoubleTapShield(shown, null);
  return <View style={[styles.page, shield]}>{children}</View>;
}

const styles = StyleSheet.create({ page: { flex: 1 } });
