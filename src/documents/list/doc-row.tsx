import { StyleSheet, View } from 'react-native';
import { joined } from '../../domain/joined';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, shape, spacing, stroke } from '../../ui/kit/theme';
import { dayLabel } from '../../ui/kit/text/days';
import type { ReceiptNode } from '../../api/operations/customers/document-lists';
import type { InvoiceNode } from '../../api/operations/customers/documents';
import { invoiceBadge } from '../../domain/documents/document-badges';
import type { Badge } from '../../ui/pages/list/list-row';
import { Pill } from '../../ui/pages/pill';
import { instantDayLabel } from '../document-texts';
import { numberText } from './document-rows';

interface DocRowProps {
  title: string;
  subtitle?: string | null;
  badge?: Badge;
  amount: string;
  struck?: boolean;
  wide?: boolean;
  /** Stands by itself, with a border. */
  card?: boolean;
  divider?: boolean;
  onPress?: () => void;
}

/** A document in a few words, for a card that lists some. */
export function DocRow({ title, subtitle, badge, amount, struck, wide, card, divider, onPress }: DocRowProps) {
  return (
    <PosPressable
      accessibilityRole={onPress && 'button'}
      accessibilityLabel={title}
      onPress={onPress}
      pressedVeil={Boolean(onPress)}
      style={[styles.row, card ? styles.card : divider && styles.divided]}
    >
      <View style={styles.texts}>
        <PosText weight={card ? 'medium' : 'regular'} numberOfLines={1} style={!wide && styles.compactTitle}>
          {title}
        </PosText>
        {subtitle ? (
          <PosText variant="caption" tone="muted" numberOfLines={1}>
            {subtitle}
          </PosText>
        ) : null}
      </View>
      {badge && <Pill {...badge} />}
      <PosText weight="medium" tone={struck ? 'muted' : 'default'} style={[styles.amount, struck && styles.struck]}>
        {amount}
      </PosText>
    </PosPressable>
  );
}

/** The day stands under the number, or beside it where there is no room. */
const datedTitle = (wide: boolean, number: string, day: string | null) =>
  wide ? { title: number, subtitle: day } : { title: joined(' · ', number, day) };

export function InvoiceRows({ nodes, wide }: { nodes: readonly InvoiceNode[]; wide: boolean }) {
  return nodes.map((invoice, index) => (
    <DocRow
      key={invoice.id}
      {...datedTitle(wide, numberText(invoice.documentNumber), invoice.documentDate && dayLabel(invoice.documentDate))}
      badge={invoiceBadge(invoice)}
      amount={formatEuro(invoice.amountCents)}
      struck={invoice.status === 'voided'}
      wide={wide}
      divider={index < nodes.length - 1}
    />
  ));
}

interface ReceiptRowsProps {
  nodes: readonly ReceiptNode[];
  wide: boolean;
}

export function ReceiptRows({ nodes, wide }: ReceiptRowsProps) {
  return nodes.map(({ receipt }, index) => (
    <DocRow
      key={receipt.id}
      {...datedTitle(
        wide,
        numberText(receipt.documentNumber, receipt.fiscalNumber),
        instantDayLabel(receipt.createdAt),
      )}
      amount={formatEuro(receipt.amountCents)}
      struck={receipt.voidedAt !== null}
      wide={wide}
      divider={index < nodes.length - 1}
    />
  ));
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  card: {
    paddingHorizontal: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
  },
  divided: { borderBottomWidth: stroke.thin, borderBottomColor: colors.hairlineSoft },
  texts: { flex: 1 },
  compactTitle: { fontSize: fontSize.label, lineHeight: line(fontSize.label) },
  amount: { fontVariant: ['tabular-nums'] },
  struck: { textDecorationLine: 'line-through' },
});
