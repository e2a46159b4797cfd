import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsGuestPaying } from '../../ui/kit/guest-pays';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { leaveExpiredSession, useSessionExpired } from '../session/session-expired';

export interface SessionExpiredDialogProps {
  /** The account that has to sign in again is the only one: the login screen comes next. */
  onLogin: (email: string) => void;
}

/** Stays until its button is pressed: whoever works on without a session believes that the kitchen hears them. */
export function SessionExpiredDialog({ onLogin }: SessionExpiredDialogProps) {
  const expired = useSessionExpired();
  const { locked } = useTillAccounts();
  const isPaying = useIsGuestPaying();

  const signInAgain = () => {
    if (expired && leaveExpiredSession(expired.userId) === 'alone') onLogin(expired.email);
  };

  return (
    <PosDialog
      // Over a locked till nothing shows but the way in, and whoever takes money sees it to its end first.
      visible={expired !== null && !locked && !isPaying}
      icon={{ name: 'user-round', tone: 'primary' }}
      title="Sessione scaduta"
      text="Questo dispositivo non è più collegato al tuo account: comande e incassi restano in coda e non arrivano alla cassa né alla cucina."
      actions={<PosButton label="Effettua login" onPress={signInAgain} />}
    >
      <PosText tone="muted">Rifai l'accesso: quello che è in coda partirà da solo.</PosText>
    </PosDialog>
  );
}
