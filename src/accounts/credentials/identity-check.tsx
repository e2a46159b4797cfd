import type { TillAccount } from '../session/linked-accounts/account-store';
import { PasswordCheck } from './password-check';
import { PinCheck } from './pin-check';

interface IdentityCheckProps {
  account: TillAccount;
  /** What the button calls the thing that a password is for. */
  label: string;
  onRight: () => void;
  /** Too many wrong PINs: the account asks for its password from now on. */
  onPasswordRequired?: () => void;
}

export const proofOf = ({ protection }: TillAccount) => (protection === 'pin' ? 'il PIN' : 'la password');

/** Has somebody show that they are who they say: with their PIN, or with their password where they have none. */
export const IdentityCheck = ({ account, label, onRight, onPasswordRequired }: IdentityCheckProps) =>
  account.protection === 'pin' ? (
    <PinCheck account={account} onRight={onRight} onPasswordRequired={onPasswordRequired} />
  ) : (
    <PasswordCheck account={account} label={label} onRight={onRight} />
  );
