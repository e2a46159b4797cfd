import type { IdTokenResult } from '../../api/id-token';
import { keyStore } from '../../platform/key-store';
import { AuthClient } from './auth-client';
import { env } from './env';
import { KeychainTokenStorage } from './keychain-token-storage';
import { AccountStore } from './linked-accounts/account-store';
import {
  activeAccount,
  autoLockMinutes,
  hasSignedCommands,
  installAccountStore,
  lockTill,
  mayWorkHere,
  removeAccount,
  sessionFor,
  setActiveAccount,
  signInAccount,
  takeOver,
} from './linked-accounts/till-accounts';
import { wasLeftAlone } from './last-touch';
import { markSessionExpired } from './session-expired';
import { MemoryTokenStorage, SlotTokenStorage } from './token-storage';
import { userPool } from './user-pool';

const SIGN_IN_TIMEOUT_MS = 15_000;

export const keychainStorage = new KeychainTokenStorage(keyStore);

const pool = userPool(env.signInUrl, SIGN_IN_TIMEOUT_MS);

const accountStore = new AccountStore({
  storage: keychainStorage,
  createClient: (slot, onSessionRejected) =>
    new AuthClient({
      pool,
      clientId: env.cognitoClientId,
      storage: slot === null ? new MemoryTokenStorage() : new SlotTokenStorage(keychainStorage, slot),
      refreshMode: 'rotating',
      onSessionRejected,
    }),
  hasSignedCommands,
  mayWorkHere,
  takeOver,
  onActiveRejected: markSessionExpired,
});
installAccountStore(accountStore);

function activeSession(): AuthClient | null {
  const account = activeAccount();
  return account && sessionFor(account.userId);
}

/** The signed-in user, as the rest of the app means it: whoever is at work on this till. */
export const authClient = {
  async getIdToken(): Promise<string | null> {
    return (await activeSession()?.getIdToken()) ?? null;
  },
  hasStoredSession: (): boolean => activeSession()?.hasStoredSession() ?? false,
  currentEmail: (): string | null => activeAccount()?.email ?? null,
  async signIn(email: string, password: string): Promise<void> {
    const account = await signInAccount(email, password);
    setActiveAccount(account.userId);
  },
  signOut(): void {
    const account = activeAccount();
    if (account) removeAccount(account.userId);
  },
};

/** Brings back the people of this till. Who signs queued commands must be known by now, or their sessions go. */
export async function hydrateAuth(): Promise<void> {
  await keychainStorage.hydrate();
  accountStore.hydrate();
  if (wasLeftAlone(keychainStorage, autoLockMinutes())) lockTill();
  accountStore.purgeHiddenSessions();
}

/** The id token of whoever signed a queued command, also when they have left the till since. */
export async function signerTokenFor(userId: string): Promise<IdTokenResult> {
  return sessionFor(userId)?.getIdTokenResult() ?? { status: 'noSession' };
}
