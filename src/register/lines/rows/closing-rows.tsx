import { StyleSheet, View } from 'react-native';
import type { DepositRow } from '../../../domain/payments/past-payments';
import { depositDetail } from '../../../orders/payment-texts';
import type { DiscountTotalLine } from '../../../sync/gestures/lines/register-lines';
import { DRAFT_ORDER_TEXT } from '../../../sync/refusals/rule-text';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { formatEuro } from '../../../ui/kit/text/euro';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { useIsSelected } from '../../selection/use-selection';
import type { RowProps } from './item-row';
import { rowStyles, useQuantityWidth } from './row-styles';

interface DiscountRowProps extends Pick<RowProps, 'selection' | 'list' | 'isOpen' | 'hasHandles'> {
  discount: DiscountTotalLine;
}

export function DiscountRow({ discount, selection, list, isOpen, hasHandles }: DiscountRowProps) {
  const isSelected = useIsSelected(selection, discount.itemIds);
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityState={{ selected: isSelected, disabled: !isOpen }}
      onPress={() => list.press(discount.itemIds)}
      style={[rowStyles.row, rowStyles.line, isSelected && rowStyles.selected]}
    >
      {hasHandles && <View style={rowStyles.noHandle} />}
      <View style={{ width: useQuantityWidth() }} />
      <PosText style={styles.text}>Sconto</PosText>
      <PosText weight="medium" style={rowStyles.amount}>
        {formatEuro(discount.signedAmountCents)}
      </PosText>
    </PosPressable>
  );
}

interface DepositLineProps extends Pick<RowProps, 'hasHandles'> {
  deposit: DepositRow;
}

/** Money that came in by amount: it pays for no line in particular. */
export const DepositLine = ({ deposit, hasHandles }: DepositLineProps) => (
  <View style={[rowStyles.row, rowStyles.line]}>
    {hasHandles && <View style={rowStyles.noHandle} />}
    <View style={[styles.icon, { width: useQuantityWidth() }]}>
      <PosIcon name="wallet" tone="muted" />
    </View>
    <PosText variant="caption" tone="muted" style={styles.text}>
      {`Acconto sul conto: ${depositDetail(deposit)}`}
    </PosText>
    <PosText tone="muted" style={rowStyles.amount}>
      {formatEuro(deposit.amountCents)}
    </PosText>
  </View>
);

export const EmptyOrder = () => (
  <PosText tone="muted" style={styles.empty}>
    {DRAFT_ORDER_TEXT}
  </PosText>
);

const styles = StyleSheet.create({
  text: { flex: 1, marginHorizontal: spacing.xs },
  icon: { alignItems: 'center' },
  empty: { padding: spacing.md },
});
