import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { itemPaymentMark } from '../../../domain/payments/past-payments';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { formatEuro } from '../../../ui/kit/text/euro';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { SelectionStore } from '../../selection/selection-store';
import { useIsSelected, useIsSoleSelection } from '../../selection/use-selection';
import type { ListedLine } from '../listed-order';
import { DragHandle, HANDLE_WIDTH_DP } from './drag-handle';
import { LineStepper } from './line-stepper';
import { PaidMark } from './paid-mark';
import type { RowHost } from './row-host';
import { QUANTITY_WIDTH_DP, rowStyles } from './row-styles';

/** The line comes as single values, so that React tells by itself whether the row has changed. */
export interface RowProps extends ListedLine {
  selection: SelectionStore;
  list: RowHost;
  /** Whether the order still takes changes. */
  isOpen: boolean;
  /** Whether lines can be dragged: those that can't then leave room for the handle. */
  hasHandles: boolean;
  /** Whether it is being dragged. */
  isLifted: boolean;
  /** Whether a stepper leaves no room for a name beside an amount. */
  isNarrow: boolean;
}

export const ItemRow = memo(function ItemRow({ selection, list, isOpen, hasHandles, isNarrow, ...line }: RowProps) {
  const { id, name, quantity } = line;
  const isSelected = useIsSelected(selection, [id]);
  const isStepping = useIsSoleSelection(selection, id) && line.canStep;
  const mark = itemPaymentMark(line.paidQuantity, quantity);
  const tone = line.isSent || mark.complete ? 'muted' : 'default';
  const isStacked = isStepping && isNarrow;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityState={{ selected: isSelected, disabled: !isOpen }}
      pressedVeil={!isStepping}
      onPress={() => list.press([id])}
      onLayout={({ nativeEvent }) => list.measured(id, nativeEvent.layout.height)}
      style={[
        rowStyles.row,
        isSelected && rowStyles.selected,
        line.inActiveCourse === false && rowStyles.outside,
        line.isLifted && rowStyles.lifted,
      ]}
    >
      <View style={rowStyles.line}>
        {isStepping ? (
          <LineStepper {...{ id, name, quantity, list }} />
        ) : (
          <>
            {hasHandles && (line.canMove ? <DragHandle id={id} list={list} /> : <View style={styles.noHandle} />)}
            <PosText weight="bold" tone={tone} style={rowStyles.quantity}>
              {quantity}
            </PosText>
          </>
        )}
        <View style={[styles.texts, isStacked && styles.stacked]}>
          <PosText tone={tone} numberOfLines={isStacked ? 1 : 2} style={!isStacked && styles.name}>
            {name}
          </PosText>
          <PosText tone={tone} weight="medium" style={rowStyles.amount}>
            {formatEuro(line.totalCents)}
          </PosText>
        </View>
      </View>
      {(mark.kind !== 'none' || line.note !== '' || line.modifiers !== '') && (
        <View style={[styles.details, hasHandles && styles.besideHandles]}>
          <PaidMark mark={mark} />
          {line.note !== '' && <PosText variant="caption">{line.note}</PosText>}
          {line.modifiers !== '' && (
            <PosText variant="caption" tone="muted">
              {line.modifiers}
            </PosText>
          )}
        </View>
      )}
    </PosPressable>
  );
});

const styles = StyleSheet.create({
  noHandle: { width: HANDLE_WIDTH_DP },
  texts: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.sm, marginLeft: spacing.xs },
  stacked: { flexDirection: 'column', alignItems: 'stretch', gap: 0 },
  name: { flex: 1 },
  details: { marginLeft: QUANTITY_WIDTH_DP + spacing.xs, marginTop: -spacing.xs, paddingBottom: spacing.sm },
  besideHandles: { marginLeft: HANDLE_WIDTH_DP + QUANTITY_WIDTH_DP + spacing.xs },
});
