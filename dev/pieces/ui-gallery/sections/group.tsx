import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { colors, spacing } from '../../../../src/ui/kit/theme';

export function Group({ title, dark = false, children }: { title: string; dark?: boolean; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <PosText variant="caption" tone="muted">
        {title}
      </PosText>
      <View style={[styles.row, dark && styles.dark]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  group: { gap: spacing.sm },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
  dark: { backgroundColor: colors.ink, padding: spacing.md },
});
