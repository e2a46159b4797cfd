// What the office plans works with, read from the cloud that serves this page.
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
import { useTillWorkEnv } from '../../../src/works/planning/routes/till-work-env';
import { workRouteScreens } from '../../../src/works/planning/routes/work-route-screens';
import { DEMO_PASSWORD } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';
import { FormParts } from './form-parts';

let db: LocalDb;

const Nothing = () => null;
const useWorkEnv = (locationId: string) => useTillWorkEnv(db, locationId);
const SCREENS = {
  Home: Nothing,
  ...workRouteScreens(useWorkEnv, { Home: FormParts, Detail: Nothing, Create: Nothing, Compile: Nothing }),
};

async function openOffice(): Promise<void> {
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn('nadia@levante.test', DEMO_PASSWORD);
  db = openDemoTill();
  for (const permission of ['work.read', 'work.write', 'tasks.write', 'staff.read']) allow(db, permission);
}

/** `?parts` shows the parts of the forms, otherwise the checklists. */
const place = new URLSearchParams(window.location.search).has('parts') ? 'Work' : 'WorkChecklists';

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void openOffice().then(() => setOpen(true));
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(() => goToPlace(place), 100);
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
