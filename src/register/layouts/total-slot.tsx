import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { paidFraction } from '../../domain/payments/past-payments';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, shape, spacing } from '../../ui/kit/theme';
import { useKeypadConfirmState } from '../keypad/use-keypad-confirm-state';
import type { RegisterViewProps } from '../screen/register-view-props';

export interface TotalSlotProps extends Pick<RegisterViewProps, 'totalCents' | 'remainingCents' | 'heldPaidCents'> {
  state: RegisterViewProps['confirmState'];
  /** Opens the payments of the order, where the till can show them. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** What is left to pay on the order, and while something is being typed, that. */
export function TotalSlot({ totalCents, remainingCents, heldPaidCents, state, onPress, style }: TotalSlotProps) {
  const keyed = useKeypadConfirmState(state);
  const isTyping = state.mode !== null;
  const press = isTyping ? undefined : onPress;
  const amount = formatCents(heldPaidCents ?? remainingCents ?? totalCents).replace('€', '');
  return (
    // Without anything to do it still takes the tap: one beside the buttons lets go of the lines that are being changed.
    <PosPressable
      accessibilityRole={press && 'button'}
      accessibilityLabel={press && 'Pagamenti'}
      pressedVeil={press !== undefined}
      onPress={press}
      style={[styles.slot, style]}
    >
      <Row center>
        <PosText variant="title" tone={isTyping ? 'default' : 'muted'} weight="medium">
          {isTyping ? keyed?.glyph : '€'}
        </PosText>
        <PosText variant="display" weight="bold" numberOfLines={1} style={styles.amount}>
          {isTyping ? (keyed?.displayText ?? '—') : amount}
        </PosText>
      </Row>
      {!isTyping && remainingCents !== null && (
        <View style={styles.track}>
          <View style={[styles.paid, { width: `${paidFraction(totalCents, remainingCents) * 100}%` }]} />
        </View>
      )}
    </PosPressable>
  );
}

const TRACK_DP = 4;

const styles = StyleSheet.create({
  slot: {
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderRadius: shape.tile,
    backgroundColor: colors.surfaceSoft,
    overflow: 'hidden',
  },
  amount: { flex: 1, textAlign: 'right', fontVariant: ['tabular-nums'] },
  track: { height: TRACK_DP, borderRadius: radius.full, backgroundColor: colors.border, overflow: 'hidden' },
  paid: { height: TRACK_DP, backgroundColor: colors.success },
});
