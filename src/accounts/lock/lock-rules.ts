import type { Protection } from '../session/linked-accounts/account-record';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { accountMeta, protectionShort } from '../menu/account-labels';

export type HasAccess = (userId: TillAccount['userId']) => boolean;

export const NO_ACCESS = 'Nessun accesso a questa sede';

/** Whom the page asks for a PIN: whoever was tapped, else whoever is at work, else the first who may work here. */
export function selectedAccount(
  accounts: readonly TillAccount[],
  chosen: string | null,
  active: string | null,
  hasAccess: HasAccess,
): TillAccount | null {
  const withAccess = accounts.filter(({ userId }) => hasAccess(userId));
  const named = (id: string | null) => withAccess.find(({ userId }) => userId === id);
  return named(chosen) ?? named(active) ?? withAccess[0] ?? null;
}

export function accountLine(
  { userId, passwordForced, roleName, protection }: TillAccount,
  hasAccess: HasAccess,
): string {
  if (!hasAccess(userId)) return NO_ACCESS;
  return passwordForced ? 'Password obbligatoria' : accountMeta(roleName, protectionShort(protection));
}

export interface WayIn {
  by: 'pin' | 'password' | 'tap' | 'signIn';
  prompt: string;
}

const BY_PROTECTION: Record<Protection, WayIn> = {
  pin: { by: 'pin', prompt: 'Inserisci il PIN' },
  password: { by: 'password', prompt: 'Inserisci la password' },
  none: { by: 'tap', prompt: 'Tocca il nome per entrare' },
};
const AFTER_WRONG_PINS: WayIn = { by: 'password', prompt: 'Password obbligatoria: troppi PIN sbagliati' };
const WITHOUT_SESSION: WayIn = { by: 'signIn', prompt: 'La sessione è scaduta: accedi di nuovo' };

export function wayIn({ hasSession, passwordForced, protection }: TillAccount): WayIn {
  if (!hasSession) return WITHOUT_SESSION;
  return passwordForced ? AFTER_WRONG_PINS : BY_PROTECTION[protection];
}
