import { StyleSheet } from 'react-native';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { scaledFontSize, useTextScale } from '../../../ui/kit/text/text-scale';
import { colors, opacity, spacing, stroke } from '../../../ui/kit/theme';

export const HANDLE_WIDTH_DP = 28;

/** The column of the quantities: two digits, at whatever size the texts are. */
export const useQuantityWidth = (): number => scaledFontSize(28, useTextScale());

/** What the rows of the list have in common. */
export const rowStyles = StyleSheet.create({
  row: {
    paddingHorizontal: spacing.xs,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairlineSoft,
    backgroundColor: colors.surface,
  },
  selected: { backgroundColor: colors.primaryWash },
  /** In another course than the one that new lines join. */
  outside: { opacity: opacity.dimmed },
  /** Its copy is under the finger. */
  lifted: { opacity: 0.3 },
  line: { flexDirection: 'row', alignItems: 'center', minHeight: MIN_TARGET_DP },
  noHandle: { width: HANDLE_WIDTH_DP },
  quantity: { textAlign: 'center', fontVariant: ['tabular-nums'] },
  amount: { flexShrink: 0, marginRight: spacing.xs, fontVariant: ['tabular-nums'] },
});
