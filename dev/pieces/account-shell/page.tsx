// A till with two buttons and its people around them: how they hand it over, sign for each other and leave.
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { handOverPermissions, refreshActivePermissions } from '../../../src/accounts/access/active-permissions';
import { authorize } from '../../../src/accounts/authorize/authorize';
import { LoginScreen } from '../../../src/accounts/login/login-screen';
import { AccountAvatar } from '../../../src/accounts/menu/account-avatar';
import { authClient, hydrateAuth } from '../../../src/accounts/session/auth';
import { env } from '../../../src/accounts/session/env';
import * as accounts from '../../../src/accounts/session/linked-accounts/till-accounts';
import { AccountShell } from '../../../src/accounts/shell/account-shell';
import { setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { openTillDb } from '../../../src/store/db/open-till';
import type { LocalDb } from '../../../src/store/local-db';
import { hasPermission } from '../../../src/store/permissions/active-permissions';
import { asLocationId } from '../../../src/store/permissions/ids';
import { writeSessionIdentity } from '../../../src/store/settings/session-identity';
import { PosButton } from '../../../src/ui/kit/controls/pos-button';
import { PosDialog } from '../../../src/ui/kit/surfaces/pos-dialog';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { PosText } from '../../../src/ui/kit/text/pos-text';
import { TillProvider } from '../../../src/ui/navigation/till';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';

const PORTO = asLocationId('porto');
const host = { accounts };
export type Host = typeof host;
Object.assign(globalThis, { host });

function Till({ db, onEmpty }: { db: LocalDb; onEmpty: () => void }) {
  const { active } = accounts.useTillAccounts();
  const [outcome, setOutcome] = useState('');
  const [isEditing, setIsEditing] = useState(false);
  const [isLeaving, setIsLeaving] = useState(false);
  const discount = async () => {
    setOutcome('in attesa');
    const signer = await authorize({ gesture: 'discount' });
    setOutcome(signer ? `sconto firmato da ${signer}` : 'niente sconto');
  };
  return (
    <View>
      <AccountAvatar />
      <PosText>{`${active?.displayName} al lavoro`}</PosText>
      <PosText>{hasPermission(db, PORTO, 'order.discount') ? 'può fare sconti' : 'non può fare sconti'}</PosText>
      <PosText>{outcome}</PosText>
      <PosButton label="Modifica ordine" onPress={() => setIsEditing(true)} />
      <PosDialog
        visible={isEditing}
        title="Ordine"
        actions={<PosButton label="Sconto" onPress={discount} />}
        cancel={<PosButton label="Fatto" onPress={() => setIsEditing(false)} />}
      />
      <AccountShell
        locationId={PORTO}
        onActiveChanged={() => void refreshActivePermissions(db, PORTO)}
        onNoAccountLeft={onEmpty}
        onWipeAsked={() => setIsLeaving(true)}
        exitAsked={isLeaving}
        onWipeFromLockAsked={() => {}}
        lockExit={null}
        lockExitOpen={false}
      />
      <PosDialog visible={isLeaving} title="Esci e cancella i dati?" />
    </View>
  );
}

function Page() {
  const [db, setDb] = useState<LocalDb | null>(null);
  const [isStaffed, setIsStaffed] = useState(false);
  useEffect(() => {
    setGraphqlEndpoint(env.apiUrl, authClient);
    void Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]).then(() => {
      const opened = openTillDb();
      writeSessionIdentity(opened, { businessId: 'levante', businesses: [], locations: [] });
      setDb(opened);
    });
  }, []);
  if (!db) return null;
  const start = async () => {
    accounts.setHandOver(({ userId }, previousUserId) => handOverPermissions(db, userId, previousUserId));
    await refreshActivePermissions(db, PORTO);
    setIsStaffed(true);
  };
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <TillProvider value={{ db, engine: {} as SyncEngine, locationId: PORTO }}>
          {isStaffed ? <Till db={db} onEmpty={() => setIsStaffed(false)} /> : <LoginScreen onSignedIn={start} />}
        </TillProvider>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(Page);
