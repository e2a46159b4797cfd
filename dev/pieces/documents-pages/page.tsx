// The documents of a till, read from the cloud that serves this page.
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { authClient, hydrateAuth } from '../../../src/accounts/session/auth';
import { env } from '../../../src/accounts/session/env';
import { setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { DocumentsScreen } from '../../../src/documents/list/documents-screen';
import { DocumentScreen } from '../../../src/documents/page/document-screen';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import type { LocalDb } from '../../../src/store/local-db';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { TillProvider } from '../../../src/ui/navigation/till';
import type { PosScreens } from '../../../src/ui/routes/pos-screens';
import { DEMO_PASSWORD } from '../../cloud/demo/staff';
import { allow, HERE, openDemoTill } from '../shell-pages/till';

const status = { online: true, contacted: true, pending: 0, flagged: 0, lastAttemptAt: null, lastError: null };
const engine = { subscribe: () => () => {}, status: () => status } as unknown as SyncEngine;

let db: LocalDb;

const SCREENS: PosScreens = {
  Home: () => null,
  Customer: () => null,
  Documents: DocumentsScreen,
  Document: DocumentScreen,
};

async function openTill(): Promise<void> {
  await Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]);
  setGraphqlEndpoint(env.apiUrl, authClient);
  await authClient.signIn('marta@levante.test', DEMO_PASSWORD);
  db = openDemoTill();
  for (const permission of ['fiscalDocument.void', 'invoice.write'] as const) allow(db, permission);
}

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void openTill().then(() => setOpen(true));
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(() => goToPlace('Documents'), 100);
  }, [isOpen]);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        {isOpen && (
          <TillProvider value={{ db, engine, locationId: HERE }}>
            <PosNavigation screens={SCREENS} menu={() => null} onExitSession={() => {}} />
          </TillProvider>
        )}
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
