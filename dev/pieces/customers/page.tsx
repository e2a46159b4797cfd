// The choice of a customer with its form and its scanner, on a till that knows the customers of the demo restaurant.
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { graphqlExecutor, setGraphqlEndpoint } from '../../../src/api/execute-graphql';
import { CustomerField } from '../../../src/customers/customer-field/customer-field';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { syncCustomers } from '../../../src/store/catalogue/syncs/sync-customers';
import { openTillDb } from '../../../src/store/db/open-till';
import type { LocalDb } from '../../../src/store/local-db';
import { writeActivePermissions } from '../../../src/store/permissions/active-permissions';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { Screen } from '../../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { TillProvider } from '../../../src/ui/navigation/till';
import { CLOUD_PATHS } from '../../cloud/addresses';

const HERE = 'porto';
const NO_ENGINE = {} as SyncEngine;
const idToken = new URLSearchParams(window.location.search).get('token');

async function openDemoTill(): Promise<LocalDb> {
  await Promise.all([prepareSqlite(), loadIconFont()]);
  setGraphqlEndpoint(CLOUD_PATHS.graphql, { getIdToken: async () => idToken });
  const db = openTillDb(':memory:');
  writeActivePermissions(db, HERE, ['customer.read', 'customer.write', 'voucher.redeem'], '');
  await syncCustomers(graphqlExecutor, db, HERE);
  return db;
}

function App() {
  const [db, setDb] = useState<LocalDb | null>(null);
  const [customerId, pick] = useState<string | null>(null);
  useEffect(() => void openDemoTill().then(setDb), []);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <Screen padded>
          {db && (
            <TillProvider value={{ db, engine: NO_ENGINE, locationId: HERE }}>
              <CustomerField customerId={customerId} forInvoice onPick={pick} onQueued={() => {}} />
            </TillProvider>
          )}
        </Screen>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
