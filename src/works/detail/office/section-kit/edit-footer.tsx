import { StyleSheet } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { Row } from '../../../../ui/kit/layout/row';
import { PosText } from '../../../../ui/kit/text/pos-text';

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
      <Row>
        <PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} style={styles.button} />
        <PosButton label="Salva" disabledReason={saveOff} onPress={onSave} style={styles.button} />
      </Row>
    </>
  );
}

const styles = StyleSheet.create({
  button: { flex: 1 },
});
