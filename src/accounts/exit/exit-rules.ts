import type { TillAccount } from '../session/linked-accounts/account-store';

/** A device that its last account leaves keeps no copy of the business. */
export const exitWipes = (visibleLeft: number): boolean => visibleLeft === 0;

type HasRight = (userId: TillAccount['userId']) => boolean;

/** Only a till that nobody can open any more with a PIN or a tap may be given up from its lock page. */
export const lockOffersExit = (
  accounts: readonly Pick<TillAccount, 'userId' | 'hasSession' | 'passwordForced'>[],
  hasAccess: HasRight,
): boolean =>
  accounts.length > 0 &&
  accounts.every((account) => account.passwordForced || !account.hasSession || !hasAccess(account.userId));

/** Who may give up at a locked till what only this device knows, such as the evening's money. */
export const mayGiveUp = <Account extends Pick<TillAccount, 'userId'>>(
  accounts: readonly Account[],
  mayRemoveOthers: HasRight,
): readonly Account[] => (accounts.length === 1 ? accounts : accounts.filter(({ userId }) => mayRemoveOthers(userId)));
