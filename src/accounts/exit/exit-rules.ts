import type { TillAccount } from '../session/linked-accounts/account-store';

/** A device that its last account leaves keeps no copy of the business. */
export const exitWipes = (visibleLeft: number): boolean => visibleLeft === 0;

/** Only a till that nobody can open any more with a PIN or a tap may be given up from its lock page. */
export const lockOffersExit = (
  accounts: readonly Pick<TillAccount, 'userId' | 'hasSession' | 'passwordForced'>[],
  hasAccess: (userId: TillAccount['userId']) => boolean,
): boolean =>
  accounts.length > 0 &&
  accounts.every((account) => account.passwordForced || !account.hasSession || !hasAccess(account.userId));
