// The works as whoever `?who=` names finds them, read from the cloud that serves this page.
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
import { PosText } from '../../../src/ui/kit/text/pos-text';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { FieldWorkProvider } from '../../../src/works/data/on-device/field-work-provider';
import { pullFieldWorks } from '../../../src/works/data/pull/pull-field-works';
import { WorkHome } from '../../../src/works/planning/home/work-home';
import { useTillWorkEnv } from '../../../src/works/planning/routes/till-work-env';
import { workRouteScreens } from '../../../src/works/planning/routes/work-route-screens';
import { DEMO_PASSWORD } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';

let db: LocalDb;
let engine: SyncEngine;

const PERMISSIONS: Record<string, string> = {
  nadia: 'work.read work.write tasks.read tasks.write staff.read fleet.write',
  bruno: 'workSelf.read workSelf.create workSelf.lines workSelf.customerRead tasks.self',
  irene: 'workSelf.read workSelf.lines workSelf.customerRead',
};

const Nothing = () => null;
const Opened = ({ workId }: { workId: string }) => <PosText>Aperto {workId}</PosText>;
const Created = ({ kind }: { kind: string }) => <PosText>Nuovo {kind}</PosText>;
const useWorkEnv = (locationId: string) => useTillWorkEnv(db, locationId);
const SCREENS = {
  Home: Nothing,
  AssetScan: Nothing,
  ...workRouteScreens(useWorkEnv, { Home: WorkHome, Detail: Opened, Create: Created, Compile: Nothing }),
};

async function open(): Promise<void> {
  const who = new URLSearchParams(window.location.search).get('who') ?? 'nadia';
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn(`${who}@levante.test`, DEMO_PASSWORD);
  db = openDemoTill();
  for (const permission of PERMISSIONS[who]!.split(' ')) allow(db, permission);
  engine = createSyncEngine({ execute: executeGraphql }, db);
  await pullFieldWorks({
    db,
    execute: executeGraphql,
    locationId: HERE,
    timeZone: 'Europe/Rome',
    window: true,
    now: () => new Date(),
    activeUserId: () => null,
    onResumed: () => {},
  });
}

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void open().then(() => setOpen(true));
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(() => goToPlace('Work'), 100);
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
