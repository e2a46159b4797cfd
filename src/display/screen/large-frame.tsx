import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { DisplayLine } from '../../domain/guest-display/display-events';
import { formatCents } from '../../domain/money/cents';
import { colors, customerDisplaySize, fontSize, shape, spacing, stroke } from '../../ui/kit/theme';
import { DisplayText } from './display-text';

interface LargeFrameProps {
  lines: readonly DisplayLine[];
  children: ReactNode;
}

/** The order, beside what it comes to. */
export const LargeFrame = ({ lines, children }: LargeFrameProps) => (
  <View style={styles.frame}>
    <View style={styles.panel}>
      <DisplayText size={fontSize.title} weight="bold" color="muted" style={styles.title}>
        Il tuo ordine
      </DisplayText>
      {lines.map((line) => (
        <OrderLine key={line.key} line={line} />
      ))}
    </View>
    <View style={styles.column}>{children}</View>
  </View>
);

const OrderLine = ({ line: { quantity, name, details, amountCents } }: { line: DisplayLine }) => (
  <View style={styles.line}>
    <DisplayText weight="bold" color="primary" style={styles.quantity}>
      {quantity === null ? '' : `${quantity}×`}
    </DisplayText>
    <View style={styles.texts}>
      <DisplayText>{name}</DisplayText>
      {details.map((detail, index) => (
        <DisplayText key={index} size={fontSize.title} weight="regular" color="muted">
          {detail}
        </DisplayText>
      ))}
    </View>
    <DisplayText style={styles.amount}>{formatCents(amountCents)}</DisplayText>
  </View>
);

const styles = StyleSheet.create({
  frame: { flex: 1, flexDirection: 'row', gap: spacing.lg, padding: spacing.lg },
  panel: {
    flex: 1,
    overflow: 'hidden',
    padding: spacing.lg,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
  },
  title: { textTransform: 'uppercase', letterSpacing: customerDisplaySize.labelTracking },
  line: {
    flexDirection: 'row',
    flexShrink: 0,
    gap: spacing.md,
    paddingVertical: spacing.sm,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.border,
  },
  quantity: { minWidth: customerDisplaySize.quantityColumn },
  texts: { flex: 1 },
  amount: { fontVariant: ['tabular-nums'] },
  column: { width: customerDisplaySize.largeColumn, alignItems: 'center', justifyContent: 'space-between' },
});
