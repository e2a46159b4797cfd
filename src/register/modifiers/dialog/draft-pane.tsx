import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../../domain/money/cents';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../ui/kit/theme';
import type { DraftRow } from '../draft-rows';

/** Beside the choices: what was chosen so far. */
export function DraftList({ rows }: { rows: readonly DraftRow[] }) {
  if (rows.length === 0) return <PosText tone="muted">Nessun modificatore</PosText>;
  return rows.map(({ optionId, label, priceCents }) => (
    <View key={optionId} style={styles.row}>
      <PosText style={styles.grow}>{label}</PosText>
      {priceCents !== 0 && <PosText tone="muted">{formatCents(priceCents)}</PosText>}
    </View>
  ));
}

interface DraftPreviewProps {
  quantity: number;
  lineName: string;
  rows: readonly DraftRow[];
  note: string;
  totalCents: number;
}

/** Where there is no room beside the choices: the line as the order will show it. */
export function DraftPreview({ quantity, lineName, rows, note, totalCents }: DraftPreviewProps) {
  const details = [...rows.map(({ label }) => label), ...(note.trim() ? [`«${note.trim()}»`] : [])].join(' · ');
  return (
    <View style={[styles.row, styles.strip]}>
      <PosText weight="bold">{quantity}</PosText>
      <View style={styles.grow}>
        <PosText weight="medium" numberOfLines={1}>
          {lineName}
        </PosText>
        {details !== '' && (
          <PosText variant="caption" tone="muted" numberOfLines={2}>
            {details}
          </PosText>
        )}
      </View>
      <PosText weight="bold">{formatCents(totalCents)}</PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.sm },
  grow: { flex: 1 },
  strip: { padding: spacing.sm, borderRadius: shape.tile, backgroundColor: colors.surfaceSoft },
});
