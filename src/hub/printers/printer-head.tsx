import { StyleSheet, View } from 'react-native';
import type { PrinterHealth } from '../../printers/fiscal/readings/printer-health';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius } from '../../ui/kit/theme';
import type { PrinterFacts } from './printer-facts';

const DOTS: Record<PrinterHealth, string> = {
  ok: colors.success,
  out_of_service: colors.danger,
  no_paper: colors.warningStrong,
  paper_low: colors.warningStrong,
  needs_z_closure: colors.warningStrong,
};

export const Dot = ({ color }: { color: string }) => <View style={[styles.dot, { backgroundColor: color }]} />;

export function PrinterHead({ name, meta, health, note }: PrinterFacts) {
  return (
    <Row>
      <Dot color={health === null ? colors.muted : DOTS[health]} />
      <View style={styles.texts}>
        <PosText weight="medium" numberOfLines={2}>
          {name}
        </PosText>
        <PosText variant="caption" tone="muted" numberOfLines={2}>
          {meta}
        </PosText>
        {note !== undefined && (
          <PosText variant="caption" tone="muted">
            {note}
          </PosText>
        )}
      </View>
    </Row>
  );
}

const DOT_DP = 10;

const styles = StyleSheet.create({
  dot: { width: DOT_DP, height: DOT_DP, marginTop: 7, borderRadius: radius.full },
  texts: { flex: 1 },
});
