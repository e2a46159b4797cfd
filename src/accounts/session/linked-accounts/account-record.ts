import { decodeJwtPayload } from '../../../api/id-token';
import { joined } from '../../../domain/joined';
import { asUserId, type UserId } from '../../../store/permissions/ids';

export type Protection = 'none' | 'pin' | 'password';

export interface Identity {
  userId: UserId;
  email: string;
  displayName: string;
}

/** One linked account as the device keeps it. */
export interface AccountRecord extends Identity {
  roleName: string | null;
  protection: Protection;
  /** Wrong PINs in a row. */
  failedPins: number;
  pinHash: string | null;
  pinSalt: string | null;
  /** How many digits the PIN pad waits for. */
  pinLength: number | null;
  /** Stands before the keys of this account's tokens; the first account of a device has the bare keys. */
  slot: string;
  /** Removed by its person, kept because it still signs queued commands. */
  hidden: boolean;
  /** Signed in, and hidden until it is known whether they may stay. */
  onTrial?: boolean;
  addedAt: string;
  /** The PIN was wrong too often. */
  passwordForced?: boolean;
}

export interface AccountsState {
  v: 1;
  active: UserId | null;
  locked: boolean;
  autoLockMinutes: number | null;
  accounts: AccountRecord[];
}

export const NO_ACCOUNTS: AccountsState = { v: 1, active: null, locked: false, autoLockMinutes: null, accounts: [] };

export const NO_PIN = { pinHash: null, pinSalt: null, pinLength: null };

export function parseAccounts(text: string | null): AccountsState | null {
  try {
    const state = JSON.parse(text ?? 'null') as AccountsState | null;
    return state?.v === 1 && Array.isArray(state.accounts) ? state : null;
  } catch {
    return null;
  }
}

function claimsOf(idToken: string): Record<string, unknown> {
  try {
    return decodeJwtPayload(idToken);
  } catch {
    return {};
  }
}

/** Who an id token speaks of; null when it names nobody or can't be read. */
export function identityOf(idToken: string): Identity | null {
  const claims = claimsOf(idToken);
  const claim = (name: string) => (typeof claims[name] === 'string' ? claims[name].trim() : '');
  const userId = claim('sub');
  if (!userId) return null;
  const email = claim('email');
  const fullName = joined(' ', claim('given_name'), claim('family_name'));
  return { userId: asUserId(userId), email, displayName: claim('name') || fullName || email || userId };
}
