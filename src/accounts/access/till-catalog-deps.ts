import { executeGraphql } from '../../api/execute-graphql';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { AccountExecutor, LinkedAccounts } from '../../store/identity/linked-accounts';
import type { AuthClient } from '../session/auth-client';
import {
  activeAccount,
  listAccounts,
  lockTill,
  sessionFor,
  updateAccountProfile,
} from '../session/linked-accounts/till-accounts';

/** The cloud as one account's session sees it, whoever is at work. */
export const executorOf = (session: AuthClient): GraphqlExecutor => ({
  execute: (document, variables, options) => executeGraphql(document, variables, { ...options, auth: session }),
});

export const tillLinkedAccounts: LinkedAccounts = {
  activeUserId: () => activeAccount()?.userId ?? null,
  all: () =>
    listAccounts().flatMap(({ userId, hasSession }) => {
      const session = hasSession && sessionFor(userId);
      return session ? [{ userId, ...executorOf(session) }] : [];
    }),
  onProfile: updateAccountProfile,
  onActiveLocationLost: lockTill,
};

/** What every download of the catalogue and of access rights works with. */
export const TILL_CATALOG_DEPS: AccountExecutor = { execute: executeGraphql, linkedAccounts: tillLinkedAccounts };
