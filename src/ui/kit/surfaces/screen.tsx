import type { ReactNode } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { SafeAreaView, type Edge } from 'react-native-safe-area-context';
import { colors, spacing } from '../theme';

export type ScreenProps = {
  padded?: boolean;
  /** The app bar above has taken the top inset already. */
  belowBar?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const ALL_EDGES: Edge[] = ['top', 'left', 'right', 'bottom'];
const BELOW_BAR: Edge[] = ['left', 'right', 'bottom'];

export function Screen({ padded = false, belowBar = false, style, children }: ScreenProps) {
  return (
    <SafeAreaView edges={belowBar ? BELOW_BAR : ALL_EDGES} style={[styles.screen, padded && styles.padded, style]}>
      {children}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.background },
  padded: { padding: spacing.md },
});
