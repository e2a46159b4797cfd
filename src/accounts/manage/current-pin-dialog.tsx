import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PinCheck } from '../credentials/pin-check';
import type { TillAccount } from '../session/linked-accounts/account-store';

interface CurrentPinDialogProps {
  account: TillAccount;
  onRight: () => void;
  /** Too many wrong ones: the account asks for its password from now on. */
  onPasswordRequired: () => void;
  onDismiss: () => void;
}

/** A till left open must not be enough to change the PIN of whoever left it. */
export function CurrentPinDialog({ account, onRight, onPasswordRequired, onDismiss }: CurrentPinDialogProps) {
  return (
    <PosDialog
      visible
      title="PIN attuale"
      text="Inserisci il PIN di adesso per cambiarlo."
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <PinCheck account={account} onRight={onRight} onPasswordRequired={onPasswordRequired} />
    </PosDialog>
  );
}
