import { CLIENT_ID } from '../../../dev/cloud/addresses';
import { DEMO_PASSWORD } from '../../../dev/cloud/demo/staff';
import { startWorld } from '../../../dev/world';
import { setGraphqlEndpoint } from '../../api/execute-graphql';
import { openTillDb } from '../../store/db/open-till';
import { writeSessionIdentity } from '../../store/settings/session-identity';
import { AuthClient } from '../session/auth-client';
import { AccountStore } from '../session/linked-accounts/account-store';
import {
  activeAccount,
  installAccountStore,
  mayWorkHere,
  sessionFor,
  signInAccount,
  takeOver,
} from '../session/linked-accounts/till-accounts';
import { MemoryTokenStorage, SlotTokenStorage } from '../session/token-storage';
import { userPool } from '../session/user-pool';

/** A cloud, and beside it a till of its demo restaurant where nobody has signed in yet. */
export async function startStaffedTill() {
  const world = await startWorld();
  const storage = new MemoryTokenStorage();
  const accounts = new AccountStore({
    storage,
    createClient: (slot, onSessionRejected) =>
      new AuthClient({
        pool: userPool(world.signInUrl, 5000),
        clientId: CLIENT_ID,
        storage: slot === null ? new MemoryTokenStorage() : new SlotTokenStorage(storage, slot),
        refreshMode: 'rotating',
        onSessionRejected,
      }),
    hasSignedCommands: () => false,
    mayWorkHere,
    takeOver,
  });
  installAccountStore(accounts);
  setGraphqlEndpoint(world.cloudUrl, {
    getIdToken: async () => (await sessionFor(activeAccount()?.userId ?? '')?.getIdToken()) ?? null,
  });
  const db = openTillDb(':memory:');
  writeSessionIdentity(db, { businessId: 'levante', businesses: [], locations: [] });
  return { world, db, accounts, link: (name: string) => signInAccount(`${name}@levante.test`, DEMO_PASSWORD) };
}
