import { StyleSheet } from 'react-native';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { colors, opacity, spacing, stroke } from '../../../ui/kit/theme';

export const QUANTITY_WIDTH_DP = 28;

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
  /** As high with a stepper as without one, or the next tap would hit the row that has just moved under the finger. */
  line: { flexDirection: 'row', alignItems: 'center', minHeight: MIN_TARGET_DP },
  quantity: { minWidth: QUANTITY_WIDTH_DP, textAlign: 'center', fontVariant: ['tabular-nums'] },
  amount: { marginRight: spacing.xs, fontVariant: ['tabular-nums'] },
});
