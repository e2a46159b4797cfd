import { useState } from 'react';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PinKeys } from '../credentials/pin-keys';
import type { PinKey } from '../credentials/pin-pad';

const SHORTEST_PIN = 4;
const LONGEST_PIN = 6;

export interface PinSetupDialogProps {
  visible: boolean;
  /** Whose PIN it will be. */
  name: string;
  onDone: (pin: string) => void;
  onDismiss: () => void;
}

/** Takes a new PIN twice: it is typed blind, and a slip would keep its owner out. */
export function PinSetupDialog({ visible, ...dialog }: PinSetupDialogProps) {
  return visible ? <PinSetup {...dialog} /> : null;
}

function PinSetup({ name, onDone, onDismiss }: Omit<PinSetupDialogProps, 'visible'>) {
  const [first, setFirst] = useState<string | null>(null);
  const [pin, setPin] = useState('');
  const [error, setError] = useState<string | null>(null);

  const type = (key: PinKey) => {
    setError(null);
    setPin((typed) => (key === 'backspace' ? typed.slice(0, -1) : (typed + key).slice(0, LONGEST_PIN)));
  };
  const confirm = () => {
    if (first === pin) return onDone(pin);
    setFirst(first === null ? pin : null);
    if (first !== null) setError('I due PIN non coincidono: ricomincia.');
    setPin('');
  };

  const step =
    first === null
      ? { title: 'Nuovo PIN', text: `Scegli un PIN di 4-6 cifre per ${name}.`, action: 'Avanti' }
      : { title: 'Conferma il PIN', text: 'Ripeti il PIN per conferma.', action: 'Salva il PIN' };
  const shield = useDoubleTapShield(step.action);
  return (
    <PosDialog
      visible
      title={step.title}
      text={step.text}
      onDismiss={onDismiss}
      actions={
        <PosButton
          label={step.action}
          disabledReason={pin.length < SHORTEST_PIN ? 'Il PIN ha da 4 a 6 cifre.' : null}
          onPress={confirm}
          style={shield}
        />
      }
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <PinKeys length={Math.max(SHORTEST_PIN, pin.length)} filled={pin.length} onKey={type} refusal={error} />
    </PosDialog>
  );
}
