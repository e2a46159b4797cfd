import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { useIsSelected } from '../../selection/use-selection';
import { DragHandle } from './drag-handle';
import type { RowProps } from './item-row';
import { HANDLE_WIDTH_DP, rowStyles } from './row-styles';

export const CourseSeparator = memo(function CourseSeparator({
  selection,
  list,
  isOpen,
  hasHandles,
  isLifted,
  id,
  name,
  called,
  canMove,
  inActiveCourse,
  moved,
}: RowProps) {
  const isSelected = useIsSelected(selection, [id]);
  const isLit = inActiveCourse === true;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityState={{ selected: isSelected || isLit, disabled: !isOpen }}
      onPress={() => list.press([id])}
      onLayout={({ nativeEvent }) => list.measured(id, nativeEvent.layout.height)}
      style={[
        rowStyles.row,
        rowStyles.line,
        styles.band,
        (isLit || isSelected) && rowStyles.selected,
        inActiveCourse === false && rowStyles.outside,
        isLifted && rowStyles.lifted,
        moved,
      ]}
    >
      <View style={styles.side}>{hasHandles && canMove && <DragHandle id={id} list={list} />}</View>
      <View style={styles.texts}>
        <PosText weight="bold" tone={isLit ? 'primary' : 'default'} style={styles.text}>
          {name.trim() || 'Segue'}
        </PosText>
        {called !== '' && (
          <PosText variant="caption" tone="muted" style={styles.text}>
            {called}
          </PosText>
        )}
      </View>
      <View style={styles.side} />
    </PosPressable>
  );
});

const styles = StyleSheet.create({
  band: { minHeight: MIN_TARGET_DP, backgroundColor: colors.surfaceSoft },
  side: { width: HANDLE_WIDTH_DP, alignSelf: 'stretch', flexDirection: 'row' },
  texts: { flex: 1, paddingVertical: spacing.xs },
  text: { textAlign: 'center' },
});
