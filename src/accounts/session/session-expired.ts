import { Observed } from '../../platform/observed';
import { useObserved } from '../../ui/kit/observed';
import type { TillAccount } from './linked-accounts/account-store';
import { listAccounts, lockTill, useTillAccounts } from './linked-accounts/till-accounts';

const refusedUserId = new Observed<string | null>(null);

/** The user pool has refused the session of this account while it was at work. */
export const markSessionExpired = (userId: string): void => refusedUserId.set(userId);
export const clearSessionExpired = (): void => refusedUserId.set(null);

/** The account at work, when its session is over and it has to be told; null otherwise. */
export function useSessionExpired(): TillAccount | null {
  const userId = useObserved(refusedUserId);
  const { active } = useTillAccounts();
  return active && active.userId === userId && !active.hasSession ? active : null;
}

/**
 * Makes way for a new sign-in. The account stays linked, with its PIN: whoever was admitted once needs no right to come
 * back. With others on the till the lock page signs it in again; alone, the caller opens the login screen with its e-mail.
 */
export function leaveExpiredSession(userId: string): 'locked' | 'alone' {
  clearSessionExpired();
  if (!listAccounts().some((account) => account.userId !== userId)) return 'alone';
  lockTill();
  return 'locked';
}
