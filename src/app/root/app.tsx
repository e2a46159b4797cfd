import { useEffect, useState } from 'react';
import { StatusBar } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { KeyboardRoot } from '../../platform/keyboard';
import { log } from '../../store/log';
import { TouchRoot } from '../../ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../ui/kit/text/icon-font';
import { openLocalStack } from './local-stack';
import { RootScreens } from './root-screens';
import { NotStarted, Starting } from './starting';
import { TillRoot } from './till-root';

// Begun before anything is drawn, and once: Android may draw the app anew in a process that goes on.
const starting = start();

async function start(): Promise<TillRoot> {
  const icons = loadIconFont().catch((error: unknown) => log.warn('avvio: icone non caricate', error));
  const stack = await openLocalStack();
  await icons;
  return new TillRoot(stack, restart);
}

/** No build replaces its scripts while it runs, so none can load them anew. */
const restart = () => Promise.reject(new Error('gli aggiornamenti automatici sono spenti'));

export function App() {
  const [root, setRoot] = useState<TillRoot | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  useEffect(() => {
    starting.then(setRoot, (error: unknown) => {
      log.error('avvio: archivio locale non disponibile', error);
      setFailure(error instanceof Error ? error.message : String(error));
    });
  }, []);
  return (
    <KeyboardRoot>
      <SafeAreaProvider>
        <TouchRoot>
          <StatusBar hidden barStyle="light-content" />
          {root ? <RootScreens root={root} /> : failure === null ? <Starting /> : <NotStarted reason={failure} />}
        </TouchRoot>
      </SafeAreaProvider>
    </KeyboardRoot>
  );
}
