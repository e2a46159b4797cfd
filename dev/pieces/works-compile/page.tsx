// The pages of one work, on the till of whomever `?as=` names: `?work=int-spine&page=detail` opens it, without a page one
// gets to the steps on site. `&step=hours` shows one of them, else they come one after the other.
import { CommonActions } from '@react-navigation/native';
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { authClient, hydrateAuth, signerTokenFor } from '../../../src/accounts/session/auth';
import { env } from '../../../src/accounts/session/env';
import { activeAccount } from '../../../src/accounts/session/linked-accounts/till-accounts';
import { executeGraphql, setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { documentFiles } from '../../../src/platform/documents';
import { subscribeToForeground } from '../../../src/platform/foreground/subscribe-to-foreground';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import type { LocalDb } from '../../../src/store/local-db';
import { createSyncEngine } from '../../../src/sync/engine/sync-engine';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { PosButton } from '../../../src/ui/kit/controls/pos-button';
import { PosTextInput } from '../../../src/ui/kit/controls/pos-text-input';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { PosText } from '../../../src/ui/kit/text/pos-text';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import type { AssetScannerView } from '../../../src/works/compile/assets/asset-scanner-props';
import { CompileScreen } from '../../../src/works/compile/compile-screen';
import { FieldWorkProvider } from '../../../src/works/data/on-device/field-work-provider';
import { startFieldWorksPull } from '../../../src/works/data/pull/field-works-loop';
import { pullFieldWorks } from '../../../src/works/data/pull/pull-field-works';
import { workCommandSender } from '../../../src/works/data/send/send-work-command';
import { DetailScreen } from '../../../src/works/detail/detail-screen';
import { useTillWorkEnv } from '../../../src/works/planning/routes/till-work-env';
import { workRouteScreens } from '../../../src/works/planning/routes/work-route-screens';
import { DEMO_PASSWORD, staffOf } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';

const wanted = new URLSearchParams(window.location.search);
const who = wanted.get('as') ?? 'bruno';

let db: LocalDb;
let engine: SyncEngine;

/** Takes a typed code for one that was read. */
function TypedCodes({ onScan, paused }: ComponentProps<AssetScannerView>) {
  const [code, setCode] = useState('');
  return (
    <View>
      <PosTextInput accessibilityLabel="Codice" value={code} onChangeText={setCode} />
      <PosButton label="Leggi" onPress={() => !paused && onScan(code, 'qr')} />
    </View>
  );
}

const Nothing = () => null;
const Behind = () => <PosText>Interventi</PosText>;
const Compile = (work: Omit<ComponentProps<typeof CompileScreen>, 'Scanner'>) => (
  <CompileScreen {...work} Scanner={TypedCodes} />
);
const useWorkEnv = (locationId: string) => useTillWorkEnv(db, locationId);
const SCREENS = {
  Home: Nothing,
  ...workRouteScreens(useWorkEnv, { Home: Behind, Detail: DetailScreen, Create: Nothing, Compile }),
};

async function openPhone(): Promise<void> {
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn(`${who}@levante.test`, DEMO_PASSWORD);
  db = openDemoTill();
  const { permissions } = staffOf('levante', [HERE]).grants.find(({ userId }) => userId === who)!;
  for (const permission of permissions) allow(db, permission);
  const sender = { execute: executeGraphql, signerToken: signerTokenFor, sendWork: workCommandSender(documentFiles) };
  engine = createSyncEngine(sender, db);
  const pull = () =>
    pullFieldWorks({
      db,
      execute: executeGraphql,
      locationId: HERE,
      timeZone: 'Europe/Rome',
      window: true,
      now: () => new Date(),
      activeUserId: () => activeAccount()?.userId ?? null,
      onResumed: () => {},
    });
  await pull();
  startFieldWorksPull({ pull, subscribeStatus: engine.subscribe, onForeground: subscribeToForeground });
  engine.start();
}

function showWanted(): void {
  goToPlace('Work');
  const step = wanted.get('step');
  const params = { workId: wanted.get('work') ?? 'int-spine', ...(step && { step }) };
  posNavigationRef.dispatch(
    CommonActions.navigate(wanted.get('page') === 'detail' ? 'WorkDetail' : 'WorkCompile', params),
  );
}

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void openPhone().then(() => setOpen(true));
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(showWanted, 100);
  }, [isOpen]);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        {isOpen && (
          <FieldWorkProvider db={db} engine={engine}>
            <PosNavigation locationId={HERE} screens={SCREENS} menu={Nothing} onExitSession={() => {}} />
          </FieldWorkProvider>
        )}
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
