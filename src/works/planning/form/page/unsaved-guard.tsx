import { useState } from 'react';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { useLeaveGuard } from '../../../../ui/navigation/leave-guard';

/** Asks before the page is left with something unsaved, whichever way it is left. */
export function UnsavedGuard({ unsaved, text }: { unsaved: boolean; text: string }) {
  const [held, setHeld] = useState<{ leave: () => void } | null>(null);
  useLeaveGuard(unsaved, (leave) => setHeld({ leave }));
  const stay = () => setHeld(null);
  return (
    <PosDialog
      visible={held !== null}
      title="Uscire senza salvare?"
      text={text}
      onDismiss={stay}
      cancel={<PosButton label="Continua" variant="outlined" color="neutral" onPress={stay} />}
      actions={
        <PosButton
          label="Esci"
          color="error"
          onPress={() => {
            stay();
            held?.leave();
          }}
        />
      }
    />
  );
}
