import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { itemPaymentMark, type ItemPaymentMark } from '../../../domain/payments/past-payments';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { formatEuro } from '../../../ui/kit/text/euro';
import { PosText } from '../../../ui/kit/text/pos-text';
import { scaledFontSize, useTextScale } from '../../../ui/kit/text/text-scale';
import { fontSize, line, spacing } from '../../../ui/kit/theme';
import type { SelectionStore } from '../../selection/selection-store';
import { useIsSelected, useIsSoleSelection } from '../../selection/use-selection';
import type { ListedLine } from '../listed-order';
import { DragHandle } from './drag-handle';
import { LineStepper } from './line-stepper';
import { PaidMark } from './paid-mark';
import type { RowHost } from './row-host';
import { HANDLE_WIDTH_DP, rowStyles, useQuantityWidth } from './row-styles';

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
  /** Keeps taps off a row that has just come under the finger by itself. */
  moved: ViewStyle | undefined;
}

export const ItemRow = memo(function ItemRow({ selection, list, isOpen, hasHandles, ...shown }: RowProps) {
  const { id, name, quantity } = shown;
  const isSelected = useIsSelected(selection, [id]);
  const isStepping = useIsSoleSelection(selection, id) && shown.canStep;
  // The stepper comes up under the finger that has just selected the line.
  const shield = useDoubleTapShield(isStepping ? 'stepper' : null);
  const textScale = useTextScale();
  // Always high enough for two lines: beside the stepper a name may need them, and no row may move for that.
  const minHeight = Math.max(MIN_TARGET_DP, 2 * line(scaledFontSize(fontSize.body, textScale)));
  const mark = itemPaymentMark(shown.paidQuantity, quantity);
  const tone = shown.isSent || mark.complete ? 'muted' : 'default';
  const isStacked = isStepping && list.isNarrow(textScale);
  const quantityWidth = useQuantityWidth();
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityState={{ selected: isSelected, disabled: !isOpen }}
      pressedVeil={!isStepping}
      onPress={() => list.press([id])}
      onLayout={({ nativeEvent }) => list.measured(id, nativeEvent.layout.height)}
      style={[
        rowStyles.row,
        // The stepper may leave its name fewer lines, and no row may move for that.
        isStepping && { minHeight: list.heightOf(id) },
        isSelected && rowStyles.selected,
        shown.inActiveCourse === false && rowStyles.outside,
        shown.isLifted && rowStyles.lifted,
        shown.moved,
      ]}
    >
      <View style={[rowStyles.line, { minHeight }, isStepping && styles.stepping]}>
        {isStepping ? (
          <LineStepper {...{ id, name, quantity, list }} style={shield} />
        ) : (
          <>
            {hasHandles && (shown.canMove ? <DragHandle id={id} list={list} /> : <View style={rowStyles.noHandle} />)}
            <PosText weight="bold" tone={tone} style={[rowStyles.quantity, { minWidth: quantityWidth }]}>
              {quantity}
            </PosText>
          </>
        )}
        <View style={[styles.texts, isStacked && styles.stacked]}>
          <PosText
            tone={tone}
            numberOfLines={isStacked ? 1 : isStepping || textScale === 1 ? 2 : 3}
            style={!isStacked && styles.name}
          >
            {name}
          </PosText>
          <PosText tone={tone} weight="medium" style={rowStyles.amount}>
            {formatEuro(shown.totalCents)}
          </PosText>
        </View>
      </View>
      <Details
        mark={mark}
        note={shown.note}
        modifiers={shown.modifiers}
        marginLeft={(hasHandles ? HANDLE_WIDTH_DP : 0) + quantityWidth + spacing.xs}
      />
    </PosPressable>
  );
});

interface DetailsProps extends Pick<RowProps, 'note' | 'modifiers'> {
  mark: ItemPaymentMark;
  marginLeft: number;
}

/** What stands under the name, if anything. */
function Details({ mark, note, modifiers, marginLeft }: DetailsProps) {
  if (mark.kind === 'none' && note === '' && modifiers === '') return null;
  return (
    <View style={[styles.details, { marginLeft }]}>
      <PaidMark mark={mark} />
      {note !== '' && <PosText variant="caption">{note}</PosText>}
      {modifiers !== '' && (
        <PosText variant="caption" tone="muted">
          {modifiers}
        </PosText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  stepping: { flexGrow: 1 },
  texts: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.sm, marginLeft: spacing.xs },
  stacked: { flexDirection: 'column', alignItems: 'stretch', gap: 0 },
  name: { flex: 1 },
  details: { marginTop: -spacing.xs, paddingBottom: spacing.sm },
});
