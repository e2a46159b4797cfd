import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { CHOICE_CARD_DP } from '../../../ui/kit/sizes';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';

interface ChoiceProps {
  icon: IconName;
  title: string;
  hint: string;
  selected: boolean;
  /** In place of the radio mark. */
  trailingIcon?: IconName;
  /** Null while it can't be chosen. */
  onPress: (() => void) | null;
}

export function Choice({ icon, title, hint, selected, trailingIcon, onPress }: ChoiceProps) {
  const off = onPress === null;
  return (
    <PosPressable
      accessibilityRole="radio"
      accessibilityLabel={title}
      accessibilityState={{ checked: selected }}
      disabled={off}
      onPress={onPress ?? undefined}
      style={[styles.card, selected && styles.selected]}
    >
      <PosIcon name={icon} tone={off ? 'muted' : 'default'} size="title" />
      <View style={styles.texts}>
        <PosText weight="bold" tone={off ? 'muted' : 'default'}>
          {title}
        </PosText>
        <PosText variant="caption" tone="muted">
          {hint}
        </PosText>
      </View>
      {trailingIcon ? (
        <PosIcon name={trailingIcon} tone="muted" />
      ) : (
        <PosIcon name={selected ? 'circle-check' : 'circle'} tone={selected ? 'primary' : 'muted'} size="title" />
      )}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: CHOICE_CARD_DP,
    padding: spacing.md,
    // The content stays where it is when the border grows.
    margin: stroke.thick - stroke.thin,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
    backgroundColor: colors.surface,
  },
  selected: { margin: 0, borderWidth: stroke.thick, borderColor: colors.primary },
  texts: { flex: 1 },
});
