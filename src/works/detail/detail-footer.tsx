import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsLow } from '../../ui/kit/screen-class';
import { DETAIL_ACTION_DP } from '../../ui/kit/sizes';
import { colors, spacing, stroke } from '../../ui/kit/theme';

interface DetailFooterProps {
  /** Above the buttons, and on a phone on its side before them. */
  messages?: ReactNode;
  /** Opens what else can be done; absent while there is nothing. */
  onMore?: (() => void) | null;
  children?: ReactNode;
}

/** The bottom of a work's page. */
export function DetailFooter({ messages, onMore, children }: DetailFooterProps) {
  const isLow = useIsLow();
  return (
    <View style={[styles.footer, isLow && styles.low]}>
      {messages && <View style={[styles.messages, isLow && styles.half]}>{messages}</View>}
      {(children || onMore) && (
        <View style={[styles.buttons, isLow && styles.half]}>
          {children}
          {onMore && (
            <PosButton
              label="Altro"
              icon="ellipsis-vertical"
              variant="outlined"
              color="neutral"
              onPress={onMore}
              style={styles.more}
            />
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  footer: {
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm + spacing.xs,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
    backgroundColor: colors.surface,
  },
  low: { flexDirection: 'row', alignItems: 'center', paddingVertical: spacing.xs },
  half: { flex: 1 },
  messages: { gap: spacing.sm },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: spacing.sm },
  more: { width: DETAIL_ACTION_DP, minHeight: DETAIL_ACTION_DP },
});
