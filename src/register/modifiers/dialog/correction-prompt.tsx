import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';

interface CorrectionPromptProps {
  visible: boolean;
  onDismiss(): void;
  onAnswer(printCorrection: boolean): void;
}

export function CorrectionPrompt({ visible, onDismiss, onAnswer }: CorrectionPromptProps) {
  return (
    <PosDialog
      visible={visible}
      title="Stampare correzione?"
      text="Questa riga è già in cucina. La correzione è un foglio che elenca il piatto com’è adesso, con i suoi modificatori."
      onDismiss={onDismiss}
      actions={
        <>
          <PosButton label="Non stampare" variant="outlined" onPress={() => onAnswer(false)} />
          <PosButton label="Stampa" onPress={() => onAnswer(true)} />
        </>
      }
    >
      <PosText variant="caption" tone="muted">
        È richiesta: il foglio passa dalla coda di questa cassa ed esce in sede.
      </PosText>
    </PosDialog>
  );
}
