import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePushedShield } from '../../kit/double-tap-shield';
import { useIsWide } from '../../kit/screen-class';
import { PosText } from '../../kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../kit/theme';

export function DetailCard({ title, children }: { title?: string; children?: ReactNode }) {
  const isWide = useIsWide();
  const pushed = usePushedShield();
  return (
    <View {...pushed} style={[styles.card, isWide && styles.wide, pushed.style]}>
      {title && (
        <PosText accessibilityRole="header" variant="caption" tone="muted" weight="medium" style={styles.title}>
          {title}
        </PosText>
      )}
      {children}
    </View>
  );
}

/** A long e-mail address breaks behind the sign, and not in a word. */
const BREAKABLE_AT = '@\u200B';

interface LabelledValue {
  label: string;
  value: string;
}

export function DetailField({ label, value }: LabelledValue) {
  return (
    <View>
      <PosText variant="caption" tone="muted">
        {label}
      </PosText>
      <PosText weight="medium">{value.replace('@', BREAKABLE_AT)}</PosText>
    </View>
  );
}

/** A figure that counts, sharing its row with others. */
export function StatTile({ label, value }: LabelledValue) {
  return (
    <View style={styles.stat}>
      <PosText variant="caption" tone="muted">
        {label}
      </PosText>
      <PosText variant="title" weight="bold" numberOfLines={1} adjustsFontSizeToFit style={styles.figures}>
        {value}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: spacing.sm,
    padding: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
    backgroundColor: colors.surface,
  },
  wide: { padding: spacing.lg },
  title: { textTransform: 'uppercase', letterSpacing: 0.3 },
  stat: { flex: 1, padding: spacing.md, borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
  figures: { fontVariant: ['tabular-nums'] },
});
