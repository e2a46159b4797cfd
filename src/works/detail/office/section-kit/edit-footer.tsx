import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';

interface EditFooterProps {
  dirty: boolean;
  busy: boolean;
  /** What keeps the changes from being saved. */
  problem: string | null;
  onCancel: () => void;
  onSave: () => void;
}

export function EditFooter({ dirty, busy, problem, onCancel, onSave }: EditFooterProps) {
  const saveOff = busy ? 'Sto salvando…' : dirty ? null : 'Non hai cambiato niente.';
  return (
    <>
      {problem !== null && (
        <PosText accessibilityRole="alert" tone="danger">
          {problem}
        </PosText>
      )}
      <View style={styles.buttons}>
        <PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} style={styles.button} />
        <PosButton label="Salva" disabledReason={saveOff} onPress={onSave} style={styles.button} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});
