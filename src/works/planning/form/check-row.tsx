import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';

interface CheckRowProps {
  label: string;
  on: boolean;
  onPress: () => void;
  /** One of several under each other. */
  listed?: boolean;
}

export function CheckRow({ label, on, onPress, listed = false }: CheckRowProps): ReactNode {
  return (
    <PosPressable
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      accessibilityState={{ checked: on }}
      onPress={onPress}
      style={[styles.row, listed && styles.listed]}
    >
      <PosIcon name={on ? 'square-check' : 'square'} tone={on ? 'primary' : 'muted'} size="title" />
      <PosText weight={listed && on ? 'medium' : 'regular'} style={styles.label}>
        {label}
      </PosText>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  listed: { borderBottomWidth: stroke.thin, borderBottomColor: colors.hairline },
  label: { flex: 1 },
});
