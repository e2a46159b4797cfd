import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { MIN_TARGET_DP } from '../sizes';
import type { IconName } from '../text/icon-glyphs';
import { PosIcon, type PosIconTone } from '../text/pos-icon';
import { radius, spacing } from '../theme';
import { PosPressable } from './pos-pressable';

type PosIconButtonProps = {
  /** What assistive technology calls the button. */
  label: string;
  icon: IconName;
  onPress: () => void;
  tone?: PosIconTone;
  style?: StyleProp<ViewStyle>;
};

export function PosIconButton({ label, icon, onPress, tone = 'muted', style }: PosIconButtonProps) {
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      hitSlop={spacing.xs}
      style={[styles.button, style]}
    >
      <PosIcon name={icon} tone={tone} size="title" />
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: MIN_TARGET_DP,
    height: MIN_TARGET_DP,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
