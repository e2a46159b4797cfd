import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { useIsLow } from '../../../../ui/kit/screen-class';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../../ui/kit/theme';
import { usePosNavigation } from '../../../../ui/navigation/use-pos-navigation';

interface EditorFooterProps {
  problem: string | null;
  busy: boolean;
  dirty: boolean;
  onSave: () => void;
}

export function EditorFooter({ problem, busy, dirty, onSave }: EditorFooterProps) {
  const navigation = usePosNavigation();
  const reason = busy ? 'Sto salvando…' : dirty ? null : 'Non hai cambiato niente.';
  return (
    <View style={[styles.footer, useIsLow() && styles.low]}>
      {problem && (
        <PosText accessibilityRole="alert" tone="danger">
          {problem}
        </PosText>
      )}
      <View style={styles.buttons}>
        <PosButton label="Annulla" variant="outlined" color="neutral" onPress={() => navigation.goBack()} />
        <PosButton label="Salva" disabledReason={reason} onPress={onSave} style={styles.save} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  footer: {
    gap: spacing.sm,
    padding: spacing.md,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
    backgroundColor: colors.surface,
  },
  low: { paddingVertical: spacing.xs },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.sm },
  save: { minWidth: 160 },
});
