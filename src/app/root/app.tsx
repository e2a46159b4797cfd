import { useEffect, useState } from 'react';
import { StatusBar } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { messageOf } from '../../domain/message-of';
import { reloadWithoutLan } from '../../links/lan/use-lan-boot';
import { customerDisplayDevice } from '../../platform/customer-display';
import { KeyboardRoot } from '../../platform/keyboard';
import { log } from '../../platform/log';
import { otaClient } from '../../platform/updates';
import { TouchRoot } from '../../ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../ui/kit/text/icon-font';
import { AppUpdates } from '../updates/app-updates';
import { UpdateGate } from '../updates/screens/update-gate';
import { UpdateProvider } from '../updates/screens/update-provider';
import { appAtWork } from './app-at-work';
import { openLocalStack } from './local-stack';
import { RootScreens } from './root-screens';
import { NotStarted, Starting } from './starting';
import { TillRoot } from './till-root';

const client = { ...otaClient, reload: () => reloadWithoutLan(() => otaClient.reload()) };

// Begun before anything is drawn, and once: Android may draw the app anew in a process that goes on.
const updates = new AppUpdates(client);
const starting = start();

async function start(): Promise<TillRoot> {
  // First of all: a till that no longer starts can be mended by an update.
  updates.start();
  const icons = loadIconFont().catch((error: unknown) => log.warn('avvio: icone non caricate', error));
  const stack = await openLocalStack();
  await icons;
  const root = new TillRoot(stack, () => client.reload());
  updates.watch(appAtWork(root));
  return root;
}

export function App() {
  const [root, setRoot] = useState<TillRoot | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  useEffect(() => customerDisplayDevice.start(), []);
  useEffect(() => {
    starting.then(setRoot, (error: unknown) => {
      log.error('avvio: archivio locale non disponibile', error);
      setFailure(messageOf(error));
    });
  }, []);
  return (
    <KeyboardRoot>
      <SafeAreaProvider>
        <TouchRoot>
          <StatusBar hidden barStyle="light-content" />
          <UpdateProvider value={updates}>
            <UpdateGate>
              {root ? <RootScreens root={root} /> : failure === null ? <Starting /> : <NotStarted reason={failure} />}
            </UpdateGate>
          </UpdateProvider>
        </TouchRoot>
      </SafeAreaProvider>
    </KeyboardRoot>
  );
}
