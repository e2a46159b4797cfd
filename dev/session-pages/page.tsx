import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import type { BusinessAccess } from '../../src/accounts/access/business-access';
import { LoginScreen } from '../../src/accounts/login/login-screen';
import { authClient, hydrateAuth } from '../../src/accounts/session/auth';
import { env } from '../../src/accounts/session/env';
import * as accounts from '../../src/accounts/session/linked-accounts/till-accounts';
import { AccountShell } from '../../src/accounts/shell/account-shell';
import { setGraphqlEndpoint } from '../../src/api/execute-graphql';
import { setRequestDeviceId, setRequestTerminalId } from '../../src/api/request-identity';
import { getOrCreateDeviceToken } from '../../src/api/device-token';
import { TillDeviceDialogs } from '../../src/app/session/hub/till-device-dialogs';
import { SessionScreen } from '../../src/app/session/screen/session-screen';
import { prepareSqlite } from '../../src/platform/sqlite/index';
import { openTillDb } from '../../src/store/db/open-till';
import type { LocalDb } from '../../src/store/local-db';
import { readTillIdentity } from '../../src/store/session/till-identity';
import type { TillSession } from '../../src/store/session/till-session';
import { PosButton } from '../../src/ui/kit/controls/pos-button';
import { Screen } from '../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../src/ui/kit/text/icon-font';
import { PosText } from '../../src/ui/kit/text/pos-text';

const host = { accounts, db: null as LocalDb | null };
Object.assign(globalThis, { host });
const started = performance.now();

function Till({ db }: { db: LocalDb }) {
  const { active } = accounts.useTillAccounts();
  const [session, setSession] = useState<TillSession | null>(null);
  const [noTill, setNoTill] = useState<BusinessAccess | null>(null);
  const [auto, setAuto] = useState(true);
  if (!active) return <LoginScreen onSignedIn={() => {}} />;
  const take = (next: TillSession | null) => {
    setRequestTerminalId(next?.terminalId ?? null, next?.handheld);
    setSession(next);
    if (next) console.log('READY', Math.round(performance.now() - started));
  };
  const exit = () => {
    take(null);
    setNoTill(null);
    setAuto(false);
  };
  return (
    <>
      {session ? (
        <Screen padded>
          <PosText variant="title">{JSON.stringify({ ...readTillIdentity(db), session })}</PosText>
          <PosButton label="Cambia cassa" onPress={exit} />
          <TillDeviceDialogs db={db} session={session} onExitSession={exit} />
        </Screen>
      ) : noTill ? (
        <Screen padded>
          <PosText variant="title">Senza cassa</PosText>
          <PosButton label="Cambia sede" onPress={exit} />
        </Screen>
      ) : (
        <SessionScreen
          db={db}
          access={null}
          autoConfirm={auto}
          onReady={take}
          onNoTill={(_location, access) => setNoTill(access)}
          onLogout={() => accounts.removeAccount(active.userId)}
        />
      )}
      <AccountShell
        db={db}
        locationId={session?.locationId ?? null}
        onActiveChanged={() => {}}
        onNoAccountLeft={() => {}}
        onWipeAsked={() => {}}
        exitAsked={false}
        onWipeFromLockAsked={() => {}}
        lockExitOpen={false}
        lockExit={null}
      />
    </>
  );
}

function Page() {
  const [db, setDb] = useState<LocalDb | null>(null);
  useEffect(() => {
    void Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]).then(async () => {
      setGraphqlEndpoint(env.apiUrl, authClient);
      setRequestDeviceId(await getOrCreateDeviceToken());
      setDb((host.db = openTillDb('till.sqlite')));
    });
  }, []);
  return (
    <SafeAreaProvider>
      <TouchRoot>{db && <Till db={db} />}</TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(Page);
