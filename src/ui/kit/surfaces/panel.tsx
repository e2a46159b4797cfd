import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { colors, radius, spacing, stroke } from '../theme';

type PanelProps = {
  padded?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

export function Panel({ padded = true, style, children }: PanelProps) {
  return <View style={[styles.panel, padded && styles.padded, style]}>{children}</View>;
}

const styles = StyleSheet.create({
  panel: {
    backgroundColor: colors.surface,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: radius.lg,
  },
  padded: { padding: spacing.md },
});
