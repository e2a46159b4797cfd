import { useState } from 'react';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../../ui/kit/double-tap-shield';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useSaving } from '../use-saving';
import type { StatusAction } from './footer-plan';

interface MoreActionsDialogProps {
  actions: readonly StatusAction[];
  busy: boolean;
  isTask?: boolean;
  onPick: (action: StatusAction) => void;
  onClose: () => void;
  /** Absent while no more time may be asked for. */
  onAskMoreTime?: () => void;
}

export function MoreActionsDialog({
  actions,
  busy,
  isTask = false,
  onPick,
  onClose,
  onAskMoreTime,
}: MoreActionsDialogProps) {
  const [confirming, setConfirming] = useState(false);
  const [problem, save] = useSaving();
  const pick = (action: StatusAction) => save(() => onPick(action));
  const wait = busy ? 'Un attimo…' : null;
  const cancel = actions.find(({ key }) => key === 'cancel');
  const stay = () => setConfirming(false);
  // The work may change its status while somebody chooses.
  const shieldOf = useMovedRowsShield([onAskMoreTime ? 'more time' : '', ...actions.map(({ to }) => to)]);
  return (
    <>
      <PosDialog
        visible={!confirming}
        title="Altre azioni"
        problem={problem}
        onDismiss={onClose}
        cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
      >
        <Stack>
          {actions.length === 0 && !onAskMoreTime && (
            <PosText tone="muted">Nessun&apos;altra azione per questo stato.</PosText>
          )}
          {onAskMoreTime && <PosButton label="Proroga" variant="outlined" color="neutral" onPress={onAskMoreTime} />}
          {actions
            .filter((action) => action !== cancel)
            .map((action) => (
              <PosButton
                key={action.to}
                label={action.label}
                variant="outlined"
                color="neutral"
                disabledReason={wait}
                onPress={() => pick(action)}
                style={shieldOf(action.to)}
              />
            ))}
          {cancel && (
            <PosButton
              label={cancel.label}
              variant="outlined"
              color="error"
              disabledReason={wait}
              onPress={() => (isTask ? pick(cancel) : setConfirming(true))}
              style={shieldOf(cancel.to)}
            />
          )}
        </Stack>
      </PosDialog>
      <PosDialog
        visible={confirming}
        title="Annullare l'intervento?"
        text="Dopo l'annullamento non potrai più modificarlo: solo l'ufficio può riaprirlo."
        onDismiss={stay}
        cancel={<PosButton label="Indietro" variant="outlined" color="neutral" onPress={stay} />}
        actions={
          <PosButton
            label="Annulla"
            color="error"
            onPress={() => {
              stay();
              if (cancel) pick(cancel);
            }}
          />
        }
      />
    </>
  );
}
