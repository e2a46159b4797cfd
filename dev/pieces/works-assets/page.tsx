// The pages of the assets, on the phone of whomever `?as=` names: `?page=AssetScan&mode=census` opens one of them, with its
// parameters. `?page=WorkCompile&workId=int-spine` shows the scanner inside the steps on site.
import { CommonActions } from '@react-navigation/native';
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import type { ComponentProps } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { PosNavigation } from '../../../src/shell/pos-navigation';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { PosText } from '../../../src/ui/kit/text/pos-text';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import { ASSET_SCREENS } from '../../../src/works/assets/asset-screens';
import { AssetScanner } from '../../../src/works/assets/scanner/asset-scanner';
import { CompileScreen } from '../../../src/works/compile/compile-screen';
import { FieldWorkProvider } from '../../../src/works/data/on-device/field-work-provider';
import type { FieldWorkSource } from '../../../src/works/data/on-device/field-work-provider';
import { useTillWorkEnv } from '../../../src/works/planning/routes/till-work-env';
import { workRouteScreens } from '../../../src/works/planning/routes/work-route-screens';
import { HERE } from '../shell-pages/till';
import { openPhone } from './phone';

const {
  as: who = 'bruno',
  page = 'AssetScan',
  ...params
} = Object.fromEntries(new URLSearchParams(window.location.search));

let phone: FieldWorkSource;

const Nothing = () => null;
const Behind = () => <PosText>Interventi</PosText>;
const Compile = (work: Omit<ComponentProps<typeof CompileScreen>, 'Scanner'>) => (
  <CompileScreen {...work} Scanner={AssetScanner} />
);
const useWorkEnv = (locationId: string) => useTillWorkEnv(phone.db, locationId);
const SCREENS = {
  Home: Nothing,
  ...workRouteScreens(useWorkEnv, { Home: Behind, Detail: Nothing, Create: Nothing, Compile }),
  ...ASSET_SCREENS,
};

function showWanted(): void {
  goToPlace('Work');
  posNavigationRef.dispatch(CommonActions.navigate(page, params));
}

function App() {
  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    void openPhone(who).then((opened) => {
      phone = opened;
      setOpen(true);
    });
  }, []);
  useEffect(() => {
    if (isOpen) setTimeout(showWanted, 100);
  }, [isOpen]);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        {isOpen && (
          <FieldWorkProvider {...phone}>
            <PosNavigation locationId={HERE} screens={SCREENS} menu={Nothing} onExitSession={() => {}} />
          </FieldWorkProvider>
        )}
      </TouchRoot>
    </SafeAreaProvider>
  );
}

registerRootComponent(App);
