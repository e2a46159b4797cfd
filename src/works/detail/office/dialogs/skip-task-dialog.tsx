import { useState } from 'react';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { Field } from '../../../planning/form/field';

interface SkipTaskDialogProps {
  busy: boolean;
  onSkip: (reason: string) => void;
  onClose: () => void;
}

/** Asks why a task isn't done. */
export function SkipTaskDialog({ busy, onSkip, onClose }: SkipTaskDialogProps) {
  const [typed, setTyped] = useState('');
  const reason = typed.trim();
  const skipOff = reason ? null : 'Scrivi il motivo: chi rileggerà lo storico deve sapere perché.';
  return (
    <PosDialog
      visible
      title="Saltare questa mansione?"
      text="Viene segnata come saltata ed esce dalle cose da fare. Il motivo resta fra le sue note."
      onDismiss={onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
      actions={
        <PosButton
          label="Salta"
          color="error"
          disabledReason={busy ? 'Un attimo…' : skipOff}
          onPress={() => onSkip(reason)}
        />
      }
    >
      <Field label="Motivo">
        <PosTextInput
          multiline
          accessibilityLabel="Motivo"
          placeholder="Obbligatorio"
          value={typed}
          onChangeText={setTyped}
        />
      </Field>
    </PosDialog>
  );
}
