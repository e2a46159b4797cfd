import { createDrawerNavigator } from '@react-navigation/drawer';
import { DefaultTheme, NavigationContainer } from '@react-navigation/native';
import { useEffect, type ComponentType } from 'react';
import { BackHandler } from 'react-native';
import { useIsPhone } from '../ui/kit/screen-class';
import { MENU_PHONE_WIDTH_DP, MENU_WIDTH_DP } from '../ui/kit/sizes';
import { colors } from '../ui/kit/theme';
import { ExitSessionProvider } from '../ui/navigation/exit-session';
import { posNavigationRef } from '../ui/navigation/pos-navigation-ref';
import { ShellProvider, type Shell } from '../ui/navigation/shell';
import { focusedLeaf } from '../ui/routes/nav-state';
import { ROUTES } from '../ui/routes/routes';
import { DrawerContent } from './drawer-content';
import { MainStack } from './main-stack';

interface PosNavigationProps extends Shell {
  /** The content of the side drawer. */
  menu: ComponentType;
  onExitSession: () => void;
}

const Drawer = createDrawerNavigator();

/** The frame of every screen of a signed-in device. Mounted anew, it starts again from its first page. */
export function PosNavigation({ menu, onExitSession, ...shell }: PosNavigationProps) {
  const isPhone = useIsPhone();
  useEffect(() => {
    const back = BackHandler.addEventListener('hardwareBackPress', staysInFront);
    return () => back.remove();
  }, []);
  return (
    <ExitSessionProvider value={onExitSession}>
      <ShellProvider value={shell}>
        <NavigationContainer ref={posNavigationRef} theme={THEME} documentTitle={{ enabled: false }}>
          <Drawer.Navigator
            drawerContent={() => <DrawerContent menu={menu} />}
            screenOptions={({ navigation }) => ({
              headerShown: false,
              drawerType: 'front',
              drawerStyle: { width: isPhone ? MENU_PHONE_WIDTH_DP : MENU_WIDTH_DP, backgroundColor: 'transparent' },
              overlayColor: colors.drawerVeil,
              overlayAccessibilityLabel: 'Chiudi il menu',
              swipeEnabled: ROUTES[focusedLeaf(navigation.getState())].kind === 'primary',
            })}
          >
            <Drawer.Screen name="Main" component={MainStack} />
          </Drawer.Navigator>
        </NavigationContainer>
      </ShellProvider>
    </ExitSessionProvider>
  );
}

/** With nothing to go back to, a back press would take the till off the screen. */
const staysInFront = () => !(posNavigationRef.isReady() && posNavigationRef.canGoBack());

const THEME = { ...DefaultTheme, colors: { ...DefaultTheme.colors, background: colors.background } };
