import { StyleSheet, View } from 'react-native';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { DetailCard } from '../../ui/pages/detail/detail-card';

export interface SummaryLine {
  key: string;
  qty: string;
  name: string;
  details?: readonly string[];
  amount: string;
  muted?: boolean;
}

interface LinesCardProps {
  lines: readonly SummaryLine[];
  /** Between the lines and the total. */
  rows?: readonly { label: string; amount: string }[];
  totalLabel: string;
  totalAmount: string;
  paymentText: string;
  title?: string;
}

export function LinesCard({ lines, rows = [], totalLabel, totalAmount, paymentText, title = 'Righe' }: LinesCardProps) {
  return (
    <DetailCard title={title}>
      {lines.length === 0 && <PosText tone="muted">Nessuna riga.</PosText>}
      {lines.map(({ key, qty, name, details = [], amount, muted }) => (
        <Row key={key}>
          <PosText tone="muted" style={styles.quantity}>
            {qty}
          </PosText>
          <View style={styles.text}>
            <PosText tone={muted ? 'muted' : 'default'}>{name}</PosText>
            {details.map((detail, place) => (
              <PosText key={`${place} ${detail}`} variant="caption" tone="muted">
                {detail}
              </PosText>
            ))}
          </View>
          <PosText tone={muted ? 'muted' : 'default'} style={styles.amount}>
            {amount}
          </PosText>
        </Row>
      ))}
      {rows.map(({ label, amount }) => (
        <Row key={label}>
          <PosText tone="muted" style={styles.text}>
            {label}
          </PosText>
          <PosText tone="muted" style={styles.amount}>
            {amount}
          </PosText>
        </Row>
      ))}
      <Row style={styles.total}>
        <PosText variant="title" weight="bold" style={styles.text}>
          {totalLabel}
        </PosText>
        <PosText variant="title" weight="bold" style={styles.amount}>
          {totalAmount}
        </PosText>
      </Row>
      <PosText tone="muted">{paymentText}</PosText>
    </DetailCard>
  );
}

const styles = StyleSheet.create({
  quantity: { minWidth: 24, fontVariant: ['tabular-nums'] },
  text: { flex: 1 },
  amount: { fontVariant: ['tabular-nums'] },
  total: { paddingTop: spacing.sm, borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
});
