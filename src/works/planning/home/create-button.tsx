import { StyleSheet } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { useIsPhone } from '../../../ui/kit/screen-class';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, floatShadow, radius, spacing } from '../../../ui/kit/theme';

/** What a page leaves free below its last row, so that the button covers none of it. */
export const CREATE_CLEARANCE_DP = 88;

export function CreateButton({ label, onPress }: { label: string; onPress: () => void }) {
  const isPhone = useIsPhone();
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.button, isPhone ? styles.circle : styles.pill]}
    >
      <PosIcon name="plus" tone="onAccent" size={isPhone ? 'display' : 'title'} />
      {!isPhone && (
        <PosText weight="medium" tone="onAccent">
          {label}
        </PosText>
      )}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: spacing.md,
    bottom: spacing.md,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    borderRadius: radius.full,
    backgroundColor: colors.primary,
    ...floatShadow.panel,
  },
  circle: { width: 60, height: 60 },
  pill: { height: 52, paddingHorizontal: spacing.lg },
});
