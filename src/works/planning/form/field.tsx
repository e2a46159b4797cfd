import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

export function Field({ label, children }: { label: string; children: ReactNode }) {
  return (
    <View style={styles.field}>
      <PosText variant="caption" tone="muted" weight="medium">
        {label}
      </PosText>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: spacing.xs } });
