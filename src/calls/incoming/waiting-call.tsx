import { StyleSheet } from 'react-native';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useIsPhone } from '../../ui/kit/screen-class';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import { useCallAtHand } from '../link/call-provider';
import { UNKNOWN_NUMBER } from './call-actions';

/** Whoever was asked to wait, in the app bar: anywhere else it would lie over something that takes money or orders. */
export function WaitingCall() {
  const { call, show } = useCallAtHand();
  const isPhone = useIsPhone();
  if (call?.shown !== 'waiting') return null;
  const number = call.caller.number || UNKNOWN_NUMBER;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`Chiamata in attesa da ${number}`}
      onPress={() => show('open')}
      hitSlop={spacing.xs}
      style={styles.waiting}
    >
      <PosIcon name="phone-incoming" tone="onAccent" size="title" />
      {!isPhone && (
        <PosText weight="medium" tone="onAccent" numberOfLines={1}>
          {number}
        </PosText>
      )}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  waiting: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    height: MIN_TARGET_DP - 2 * spacing.xs,
    paddingHorizontal: spacing.md,
    borderRadius: radius.full,
    backgroundColor: colors.primary,
  },
});
