import { useCallback, useEffect, useState } from 'react';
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
import { ErrorCatcher } from '../../ui/pages/error-catcher';
import { AppUpdates } from '../updates/app-updates';
import { UpdateGate } from '../updates/screens/update-gate';
import { UpdateProvider } from '../updates/screens/update-provider';
import { appAtWork } from './app-at-work';
import { openLocalStack } from './local-stack';
import { RootScreens } from './root-screens';
import { NothingDrawn, NotStarted, Starting } from './starting';
import { TillRoot } from './till-root';

const client = { ...otaClient, reload: () => reloadWithoutLan(() => otaClient.reload()) };

// Begun before anything is drawn, and once: Android may draw the app anew in a process that goes on.
const updates = new AppUpdates(client);
// First of all: a till that no longer starts can be mended by an update.
updates.start();
let starting = start();

async function start(): Promise<TillRoot> {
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
  const follow = useCallback(() => {
    starting.then(setRoot, (error: unknown) => {
      log.error('avvio: archivio locale non disponibile', error);
      setFailure(messageOf(error));
    });
  }, []);
  useEffect(follow, [follow]);
  const startAgain = () => {
    setFailure(null);
    starting = start();
    follow();
  };
  return (
    <KeyboardRoot>
      <SafeAreaProvider>
        <TouchRoot>
          <StatusBar hidden barStyle="light-content" />
          <UpdateProvider value={updates}>
            <UpdateGate>
              {root && (
                <ErrorCatcher what="la cassa" page={(retry) => <NothingDrawn onRetry={retry} />}>
                  <RootScreens root={root} />
                </ErrorCatcher>
              )}
              {!root && (failure === null ? <Starting /> : <NotStarted reason={failure} onRetry={startAgain} />)}
            </UpdateGate>
          </UpdateProvider>
        </TouchRoot>
      </SafeAreaProvider>
    </KeyboardRoot>
  );
}
