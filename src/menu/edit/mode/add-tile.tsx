import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { posButtonLook } from '../../../ui/kit/controls/button-look';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { shape, spacing } from '../../../ui/kit/theme';

interface AddTileProps {
  /** What assistive technology calls it. */
  label: string;
  text: string;
  onPress(): void;
  style?: StyleProp<ViewStyle>;
}

const { box, ink } = posButtonLook('outlined', 'neutral', false);

/** The last tile of a row: it makes a new one. */
export const AddTile = ({ label, text, onPress, style }: AddTileProps) => (
  <PosPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={[styles.tile, box, style]}
  >
    <PosIcon name="plus" size="title" tone={ink.icon} />
    <PosText weight="medium" numberOfLines={2} tone={ink.text} style={styles.text}>
      {text}
    </PosText>
  </PosPressable>
);

const styles = StyleSheet.create({
  tile: {
    minWidth: MIN_TARGET_DP,
    minHeight: MIN_TARGET_DP,
    paddingHorizontal: spacing.sm,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
    borderRadius: shape.tile,
  },
  text: { flexShrink: 1, textAlign: 'center' },
});
