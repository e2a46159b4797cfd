import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { goToPlace } from '../../ui/navigation/go-to-place';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import type { ChecklistRow } from './checklist';
import { StepTitle } from './step-title';

export const ChecklistCard = ({ rows }: { rows: readonly ChecklistRow[] }) => (
  <DetailCard>
    <StepTitle step={1} title="Prima di chiudere" />
    <View>
      {rows.map((row, index) => (
        <ChecklistLine key={row.key} row={row} isFirst={index === 0} />
      ))}
    </View>
  </DetailCard>
);

function ChecklistLine({ row, isFirst }: { row: ChecklistRow; isFirst: boolean }) {
  const { tone, text, note, side, action } = row;
  return (
    <Row center style={[styles.line, !isFirst && styles.divided]}>
      <PosIcon {...LOOKS[tone].icon} />
      <View style={styles.texts}>
        <PosText weight={LOOKS[tone].weight}>{text}</PosText>
        {note && (
          <PosText variant="caption" tone="muted">
            {note}
          </PosText>
        )}
      </View>
      {side && (
        <PosText variant="caption" tone="muted">
          {side}
        </PosText>
      )}
      {action === 'openOrders' && (
        <PosButton label="Apri gli ordini" variant="outlined" onPress={() => goToPlace('Orders')} />
      )}
    </Row>
  );
}

const LOOKS = {
  ok: { icon: { name: 'check', tone: 'success' }, weight: 'regular' },
  warn: { icon: { name: 'circle-alert', tone: 'primary' }, weight: 'medium' },
} as const;

const styles = StyleSheet.create({
  line: { paddingVertical: spacing.sm },
  divided: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  texts: { flex: 1 },
});
