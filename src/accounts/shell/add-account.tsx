import { useRef } from 'react';
import { asLocationId } from '../../store/permissions/ids';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { useTill } from '../../ui/navigation/till';
import { signAs } from '../authorize/authorize';
import { LoginScreen } from '../login/login-screen';
import { closeAccountUi, type AccountUiState } from '../menu/account-ui';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { setActiveAccount } from '../session/linked-accounts/till-accounts';
import { signInToTill } from './admit-new-account';

export interface NewPin {
  account: TillAccount;
  /** What the sign-in was for, with a PIN or without one. */
  goOn: () => void;
}

export interface AddAccountProps {
  locationId: string | null;
  /** What the sign-in was opened for. */
  purpose: Extract<AccountUiState, { kind: 'login' }>;
  /** The account has signed in, and gets a new PIN before anything else. */
  onNewPin: (newPin: NewPin) => void;
}

/** Links one more account to the till, or signs a linked one in again. */
export function AddAccount({ locationId, purpose, onNewPin }: AddAccountProps) {
  const { db } = useTill();
  const { email, newPin = false, approves } = purpose;
  const isRunning = useRef(false);
  const next = useRef(() => {});

  const signIn = async (address: string, password: string, choosesPin: boolean) => {
    isRunning.current = true;
    try {
      const where = approves?.locationId ?? locationId;
      const account = await signInToTill(db, where === null ? null : asLocationId(where), address, password, {
        guarded: approves !== undefined,
      });
      const { userId } = account;
      const goOn = () => (approves ? signAs(db, userId, approves) : setActiveAccount(userId));
      next.current = newPin || choosesPin ? () => onNewPin({ account, goOn }) : goOn;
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
        guest={approves !== undefined}
        signIn={signIn}
        onCancel={closeAccountUi}
        onSignedIn={() => {
          closeAccountUi();
          next.current();
        }}
      />
    </PosModal>
  );
}
