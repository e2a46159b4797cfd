import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { IdentityCheck, proofOf } from '../credentials/identity-check';
import type { TillAccount } from '../session/linked-accounts/account-store';

interface OwnIdentityDialogProps {
  /** Whoever is at work. */
  account: TillAccount;
  onRight: () => void;
  /** Too many wrong PINs: the till has locked. */
  onPasswordRequired: () => void;
  onDismiss: () => void;
}

/** A till left open must not be enough to change how its people are protected. */
export function OwnIdentityDialog({ account, onRight, onPasswordRequired, onDismiss }: OwnIdentityDialogProps) {
  return (
    <PosDialog
      visible
      title="Sei tu?"
      text={`Inserisci ${proofOf(account)} di ${account.displayName} per cambiare la protezione.`}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <IdentityCheck account={account} label="Continua" onRight={onRight} onPasswordRequired={onPasswordRequired} />
    </PosDialog>
  );
}
