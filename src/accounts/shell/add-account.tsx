import { useRef } from 'react';
import type { LocalDb } from '../../store/local-db';
import { asLocationId } from '../../store/permissions/ids';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { authorizingLocationId } from '../authorize/authorize';
import { LoginScreen } from '../login/login-screen';
import { closeAccountUi } from '../menu/account-ui';
import type { AccountUiState } from '../menu/account-ui';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { setActiveAccount } from '../session/linked-accounts/till-accounts';
import { signInToTill } from './admit-new-account';

export interface AddAccountProps {
  db: LocalDb;
  locationId: string | null;
  /** What the sign-in was opened for. */
  purpose: Extract<AccountUiState, { kind: 'login' }>;
  /** The account has signed in and wants a new PIN before it goes to work. */
  onNewPin: (account: TillAccount) => void;
}

/** Links one more account to the till, or signs a linked one in again. */
export function AddAccount({ db, locationId, purpose, onNewPin }: AddAccountProps) {
  const { email, newPin = false, activate = true } = purpose;
  const isRunning = useRef(false);
  const forNewPin = useRef<TillAccount>(null);

  const signIn = async (address: string, password: string) => {
    isRunning.current = true;
    try {
      const where = locationId ?? authorizingLocationId();
      const account = await signInToTill(db, where === null ? null : asLocationId(where), address, password);
      if (!activate) return;
      if (newPin) forNewPin.current = account;
      else setActiveAccount(account.userId);
    } finally {
      isRunning.current = false;
    }
  };

  return (
    <PosModal
      visible
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      // Whoever goes back now would leave an account behind that nobody has admitted.
      onRequestClose={() => {
        if (!isRunning.current) closeAccountUi();
      }}
    >
      <LoginScreen
        initialEmail={email}
        signIn={signIn}
        onCancel={closeAccountUi}
        onSignedIn={() => {
          closeAccountUi();
          if (forNewPin.current) onNewPin(forNewPin.current);
        }}
      />
    </PosModal>
  );
}
