// The works on the phone of whomever `?as=` names. `?page=WorkDetail&workId=int-spine` opens one of their pages over the
// first one, with its parameters.
import { CommonActions } from '@react-navigation/native';
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import type { LocalStack } from '../../../src/app/root/local-stack';
import { TillProvider } from '../../../src/ui/navigation/till';
import { WORK_SCREENS } from '../../../src/app/root/till/screens/work-screens';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import { HERE } from '../shell-pages/till';
import { openPhone } from './phone';

const { as: who = 'bruno', page, ...params } = Object.fromEntries(new URLSearchParams(window.location.search));

const Nothing = () => null;
const SCREENS = { Home: Nothing, ...WORK_SCREENS };

function showWanted(): void {
  goToPlace('Work');
  if (page) posNavigationRef.dispatch(CommonActions.navigate(page, params));
}

function App() {
  const [phone, setPhone] = useState<LocalStack | null>(null);
  useEffect(() => void openPhone(who).then(setPhone), []);
  useEffect(() => {
    if (phone) setTimeout(showWanted, 100);
  }, [phone]);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        {phone && (
          <TillProvider value={{ ...phone, locationId: HERE }}>
            <PosNavigation screens={SCREENS} menu={Nothing} onExitSession={() => {}} />
          </TillProvider>
        )}
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
