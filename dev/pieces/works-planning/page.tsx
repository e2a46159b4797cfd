// What the office plans works with, read from the cloud that serves this page.
import { CommonActions } from '@react-navigation/native';
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { authClient, hydrateAuth } from '../../../src/accounts/session/auth';
import { env } from '../../../src/accounts/session/env';
import { setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import type { LocalDb } from '../../../src/store/local-db';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import { CreateScreen } from '../../../src/works/planning/create/create-screen';
import { useTillWorkEnv } from '../../../src/works/planning/routes/till-work-env';
import { workRouteScreens } from '../../../src/works/planning/routes/work-route-screens';
import { DEMO_PASSWORD, staffOf } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';
import { FormParts } from './form-parts';

let db: LocalDb;

const Nothing = () => null;
const useWorkEnv = (locationId: string) => useTillWorkEnv(db, locationId);
const SCREENS = {
  Home: Nothing,
  ...workRouteScreens(useWorkEnv, { Home: FormParts, Detail: Nothing, Create: CreateScreen, Compile: Nothing }),
};

async function openOffice(): Promise<void> {
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn(`${who}@levante.test`, DEMO_PASSWORD);
  db = openDemoTill();
  const { permissions } = staffOf('levante', [HERE]).grants.find(({ userId }) => userId === who)!;
  for (const permission of permissions) allow(db, permission);
}

/**
 * `?parts` shows the parts of the forms, otherwise the checklists; over them `?new=intervention` and `?new=task` the
 * wizard. `&as=anna` shows it to a technician.
 */
const wanted = new URLSearchParams(window.location.search);
const who = wanted.get('as') ?? 'nadia';

function showWanted(): void {
  goToPlace(wanted.has('parts') ? 'Work' : 'WorkChecklists');
  const kind = wanted.get('new');
  if (kind) posNavigationRef.dispatch(CommonActions.navigate('WorkCreate', { kind }));
}

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void openOffice().then(() => setOpen(true));
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(showWanted, 100);
  }, [isOpen]);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        {isOpen && <PosNavigation locationId={HERE} screens={SCREENS} menu={Nothing} onExitSession={() => {}} />}
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
