import { useState } from 'react';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';

interface TypingDialogProps {
  visible: boolean;
  /** What was typed so far stays for the next time. */
  onCancel: () => void;
  onUse: (code: string) => void;
}

export function TypingDialog({ visible, onCancel, onUse }: TypingDialogProps) {
  const [text, setText] = useState('');
  const code = text.trim();
  function use(): void {
    if (code === '') return;
    setText('');
    onUse(code);
  }
  return (
    <PosDialog
      visible={visible}
      title="Scrivi il codice"
      onDismiss={onCancel}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
      actions={
        <PosButton label="Usa" disabledReason={code === '' ? 'Scrivi il codice del bene' : null} onPress={use} />
      }
    >
      <PosTextInput
        accessibilityLabel="Codice del bene"
        placeholder="Per esempio WC-012"
        autoCapitalize="characters"
        autoCorrect={false}
        autoFocus
        value={text}
        onChangeText={setText}
        onSubmitEditing={use}
      />
    </PosDialog>
  );
}
