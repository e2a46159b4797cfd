import { StyleSheet } from 'react-native';
import { MIN_TARGET_DP } from '../sizes';
import { PosIcon } from '../text/pos-icon';
import { PosText } from '../text/pos-text';
import { colors, spacing, stroke } from '../theme';
import { PosPressable } from './pos-pressable';

interface CheckRowProps {
  label: string;
  on: boolean;
  onPress: () => void;
  /** One of several under each other. */
  listed?: boolean;
}

/** A box to tick, and what for. */
export function CheckRow({ label, on, onPress, listed = false }: CheckRowProps) {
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
