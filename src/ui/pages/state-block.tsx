import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { PosButton } from '../kit/controls/pos-button';
import { useIsLow } from '../kit/screen-class';
import { EMPTY_ICON_DP } from '../kit/sizes';
import type { IconName } from '../kit/text/icon-glyphs';
import { PosIcon } from '../kit/text/pos-icon';
import { PosText } from '../kit/text/pos-text';
import { colors, radius, spacing } from '../kit/theme';
import type { Tone } from './pill';

interface StateBlockProps {
  icon: IconName;
  tone?: Tone;
  title: string;
  text?: string | null;
  /** What to do about it. */
  children?: ReactNode;
  /** Offers to try once more what has failed. */
  onRetry?: () => void;
}

/** Stands where a page has nothing else to show. */
export function StateBlock({ icon, tone = 'neutral', title, text, children, onRetry }: StateBlockProps) {
  const isLow = useIsLow();
  return (
    <ScrollView contentContainerStyle={[styles.block, isLow && styles.lowBlock]}>
      {!isLow && (
        <View style={styles.icon}>
          <PosIcon name={icon} size="display" tone={tone === 'danger' ? 'danger' : 'muted'} />
        </View>
      )}
      <PosText weight="medium" style={styles.centred}>
        {title}
      </PosText>
      {text ? (
        <PosText tone="muted" style={[styles.centred, styles.text]}>
          {text}
        </PosText>
      ) : null}
      {(onRetry || (children != null && children !== false)) && (
        <View style={styles.action}>
          {onRetry && <PosButton label="Riprova" color="secondary" onPress={onRetry} style={styles.retry} />}
          {children}
        </View>
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  block: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.sm, padding: spacing.lg },
  lowBlock: { padding: spacing.sm },
  icon: {
    width: EMPTY_ICON_DP,
    height: EMPTY_ICON_DP,
    marginBottom: spacing.sm,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.surfaceSoft,
  },
  centred: { textAlign: 'center' },
  text: { maxWidth: 360 },
  action: {
    flexDirection: 'row',
    justifyContent: 'center',
    gap: spacing.sm,
    minHeight: 56,
    minWidth: 160,
    marginTop: spacing.sm,
  },
  retry: { flexGrow: 1 },
});
