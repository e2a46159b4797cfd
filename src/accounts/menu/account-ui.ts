import type { PendingRequest } from '../authorize/authorize';
import { Observed } from '../../platform/observed';
import { useObserved } from '../../ui/kit/observed';

/** The account page or menu that lies over the app. */
export type AccountUiState =
  | { kind: 'none' | 'menu' | 'switch' | 'manage' }
  | {
      kind: 'login';
      email?: string;
      /** Asks for a new PIN after the sign-in. */
      newPin?: boolean;
      /** Somebody comes to sign this, and whoever is at work stays at work. */
      approves?: PendingRequest;
    };

const CLOSED: AccountUiState = { kind: 'none' };
const open = new Observed<AccountUiState>(CLOSED);

export const openAccountUi = open.set;
export const closeAccountUi = (): void => openAccountUi(CLOSED);
export const useAccountUi = (): AccountUiState => useObserved(open);
