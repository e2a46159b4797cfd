import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import type { RtInfoRow } from './rt-info-rows';

interface RtInfoSheetProps {
  /** Null when closed. */
  printerName: string | null;
  rows: readonly RtInfoRow[];
  onClose: () => void;
}

export function RtInfoSheet({ printerName, rows, onClose }: RtInfoSheetProps) {
  return (
    <PosDialog
      visible={printerName !== null}
      title={`Dati RT · ${printerName}`}
      onDismiss={onClose}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
    >
      {rows.map(({ label, value, note }, index) => (
        <View key={label} style={[styles.row, index > 0 && styles.below]}>
          <Row gap="md" style={styles.line}>
            <PosText tone="muted" style={styles.label}>
              {label}
            </PosText>
            <PosText weight="medium" style={styles.value}>
              {value}
            </PosText>
          </Row>
          {note !== undefined && (
            <PosText variant="caption" tone="muted" style={styles.value}>
              {note}
            </PosText>
          )}
        </View>
      ))}
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  row: { paddingVertical: spacing.sm },
  below: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  line: { justifyContent: 'space-between' },
  label: { flexShrink: 0, maxWidth: '60%' },
  value: { flexShrink: 1, textAlign: 'right' },
});
