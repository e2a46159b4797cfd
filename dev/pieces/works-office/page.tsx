// One work as the office has it, read from the cloud that serves this page: `?work=` names it, `&as=` who looks at it.
import { CommonActions } from '@react-navigation/native';
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { authClient, hydrateAuth } from '../../../src/accounts/session/auth';
import { env } from '../../../src/accounts/session/env';
import { executeGraphql, setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import type { LocalDb } from '../../../src/store/local-db';
import { createSyncEngine } from '../../../src/sync/engine/sync-engine';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import { FieldWorkProvider } from '../../../src/works/data/on-device/field-work-provider';
import { DetailScreen } from '../../../src/works/detail/detail-screen';
import { useTillWorkEnv } from '../../../src/works/planning/routes/till-work-env';
import { workRouteScreens } from '../../../src/works/planning/routes/work-route-screens';
import { DEMO_PASSWORD, staffOf } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';

let db: LocalDb;
let engine: SyncEngine;

const wanted = new URLSearchParams(window.location.search);
const who = wanted.get('as') ?? 'nadia';

const Nothing = () => null;
const useWorkEnv = (locationId: string) => useTillWorkEnv(db, locationId);
const SCREENS = {
  Home: Nothing,
  ...workRouteScreens(useWorkEnv, { Home: Nothing, Detail: DetailScreen, Create: Nothing, Compile: Nothing }),
};

async function openOffice(): Promise<void> {
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn(`${who}@levante.test`, DEMO_PASSWORD);
  db = openDemoTill();
  const { permissions } = staffOf('levante', [HERE]).grants.find(({ userId }) => userId === who)!;
  for (const permission of permissions) allow(db, permission);
  engine = createSyncEngine({ execute: executeGraphql }, db);
}

const showWork = () =>
  posNavigationRef.dispatch(CommonActions.navigate('WorkDetail', { workId: wanted.get('work') ?? 'int-in-due' }));

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void openOffice().then(() => setOpen(true));
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(showWork, 100);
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
