// The app bar, the side menu and the way between the pages of a till, with stand-ins for the pages themselves.
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { hostRequests } from '../../../src/accounts/authorize/authorize';
import { BarSourcesBinding, TillBarSources } from '../../../src/accounts/bar/bar-sources';
import { AccountAvatar } from '../../../src/accounts/menu/account-avatar';
import { hydrateAuth } from '../../../src/accounts/session/auth';
import { addAccount, setActiveAccount } from '../../../src/accounts/session/linked-accounts/till-accounts';
import type { PermissionKey } from '../../../src/domain/permission-keys';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { EmployeeHome } from '../../../src/shell/home/employee-home';
import { HomeScreen } from '../../../src/shell/home/home-screen';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import { PosMenu } from '../../../src/shell/side-menu/pos-menu';
import type { LocalDb } from '../../../src/store/local-db';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { PosIconButton } from '../../../src/ui/kit/controls/pos-icon-button';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { TillProvider } from '../../../src/ui/navigation/till';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import { SCREENS } from './screens';
import { addCounterOrder, allow, HERE, openDemoTill } from './till';

/** `?employee` works without a till, `?hub` starts on the print hub. */
const asked = new URLSearchParams(window.location.search);
const employee = asked.has('employee') ? { locationId: HERE, locationName: 'Osteria del Porto Antico' } : undefined;

const status = { online: true, contacted: true, pending: 3, flagged: 0, lastAttemptAt: null, lastError: null };
const engine: SyncEngine = {
  start() {},
  stop() {},
  kick() {},
  clearLastError() {},
  noteServerReached() {},
  subscribe: () => () => {},
  status: () => status,
  setRoad() {},
};
const work = { open: true, label: 'Interventi', checklists: true } as const;

const host = {
  db: null as LocalDb | null,
  navigation: posNavigationRef,
  exits: 0,
  /** What a change of the account at work does. */
  startAfresh: () => {},
  addCounterOrder: (id: string, createdAt: string) => addCounterOrder(host.db!, id, createdAt),
  allow: (permission: PermissionKey) => allow(host.db!, permission),
};
export type Host = typeof host;
Object.assign(globalThis, { host });

function Home() {
  return employee ? <EmployeeHome {...employee} canUseWork /> : <HomeScreen canUseWork />;
}

function Menu() {
  return <PosMenu work={work} employee={employee} />;
}

const screens = { ...SCREENS, Home };

function Till({ db }: { db: LocalDb }) {
  const [generation, setGeneration] = useState(0);
  useEffect(() => {
    host.startAfresh = () => setGeneration((before) => before + 1);
  }, []);
  const [till] = useState({ db, engine, locationId: HERE });
  return (
    <TillProvider value={till}>
      {employee ? <BarSourcesBinding context={employee.locationName} /> : <TillBarSources />}
      <PosNavigation
        key={generation}
        screens={screens}
        menu={Menu}
        barStatus={
          <>
            <PosIconButton label="Avvisi" icon="triangle-alert" tone="danger" onPress={() => {}} />
            <PosIconButton label="Sincronizzazione" icon="cloud-alert" onPress={() => {}} />
            <AccountAvatar />
          </>
        }
        startOnHub={asked.has('hub')}
        onExitSession={() => void (host.exits += 1)}
      />
    </TillProvider>
  );
}

function signInMarta(): void {
  const claims = btoa(JSON.stringify({ sub: 'marta', name: 'Marta Parodi', email: 'marta@levante.test' }));
  const idToken = `.${claims}.`;
  setActiveAccount(addAccount({ idToken, accessToken: idToken, refreshToken: '' }).userId);
}

function App() {
  const [db, setDb] = useState<LocalDb | null>(null);
  useEffect(() => {
    void Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]).then(() => {
      signInMarta();
      host.db = openDemoTill();
      hostRequests(host.db, HERE);
      setDb(host.db);
    });
  }, []);
  return (
    <SafeAreaProvider>
      <TouchRoot>{db && <Till db={db} />}</TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
