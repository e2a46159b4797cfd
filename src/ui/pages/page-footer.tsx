import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton, type PosButtonProps } from '../kit/controls/pos-button';
import { useMovedRowsShield } from '../kit/double-tap-shield';
import { useIsLow, useIsWide } from '../kit/screen-class';
import { DETAIL_ACTION_DP, DETAIL_FOOTER_DP } from '../kit/sizes';
import { PosText } from '../kit/text/pos-text';
import { colors, spacing, stroke } from '../kit/theme';

/** A button, of which no other in the footer may have the label. */
type FooterAction = Pick<PosButtonProps, 'label' | 'icon' | 'onPress' | 'leadingIcon' | 'disabledReason'> & {
  /** What the page is for. */
  isMain?: boolean;
};

export interface PageFooterProps {
  /** Beside or above the buttons. */
  hint?: ReactNode;
  /** Why the main action has led to nothing. */
  problem?: string | null;
  actions?: readonly (FooterAction | false | null | undefined)[];
  /** The width of the page above with its padding, where it doesn't take the whole window. */
  columnDp?: number;
}

/** What can be done with a page, always in the same place. Without anything to say or to do there is none. */
export function PageFooter({ hint, problem, actions = [], columnDp }: PageFooterProps) {
  const isLow = useIsLow();
  const inRow = useIsWide() || isLow;
  // What the cloud lets do with it comes up once that has answered.
  const offered = actions.filter((action) => action != null && action !== false);
  const shieldOf = useMovedRowsShield(offered.map(({ label }) => label));
  const hasWords = Boolean(hint || problem);
  if (!hasWords && offered.length === 0) return null;
  const buttons = offered.map(({ isMain = false, ...action }) => (
    <PosButton
      key={action.label}
      color={isMain ? 'primary' : 'neutral'}
      variant={isMain ? 'filled' : 'outlined'}
      {...action}
      style={[
        styles.action,
        action.icon ? styles.icon : inRow ? styles.wideAction : styles.grow,
        shieldOf(action.label),
      ]}
    />
  ));
  return (
    <View style={styles.footer}>
      <View
        style={[
          styles.column,
          inRow && styles.row,
          isLow && styles.low,
          columnDp !== undefined && { maxWidth: columnDp, paddingHorizontal: spacing.md },
        ]}
      >
        {(inRow || hasWords) && (
          <View style={[styles.hint, inRow && styles.fill]}>
            {problem && (
              <PosText accessibilityRole="alert" tone="danger">
                {problem}
              </PosText>
            )}
            {hint}
          </View>
        )}
        {offered.length > 0 && <View style={[styles.actions, !inRow && styles.wrap]}>{buttons}</View>}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  footer: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline, backgroundColor: colors.surface },
  column: {
    width: '100%',
    minHeight: DETAIL_FOOTER_DP,
    alignSelf: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    paddingVertical: spacing.sm,
    paddingHorizontal: spacing.md,
  },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-start', paddingHorizontal: spacing.lg },
  low: { minHeight: 0, paddingVertical: spacing.xs },
  hint: { gap: spacing.xs },
  fill: { flex: 1 },
  actions: { flexDirection: 'row', flexShrink: 1, gap: spacing.sm },
  // Large letters take a second row before a word breaks.
  wrap: { flexWrap: 'wrap' },
  action: { minHeight: DETAIL_ACTION_DP },
  grow: { flexGrow: 1, maxWidth: '100%' },
  wideAction: { flexShrink: 1, minWidth: 120 },
  icon: { width: DETAIL_ACTION_DP },
});
