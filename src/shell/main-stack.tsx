import { useDrawerStatus } from '@react-navigation/drawer';
import type { RouteProp } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { colors } from '../ui/kit/theme';
import { hasRoute, useShell } from '../ui/navigation/shell';
import type { PosRouteParams, RouteName } from '../ui/routes/route-params';
import { ROUTES } from '../ui/routes/routes';
import { PersistentBar } from './app-bar/persistent-bar';
import { EdgeGestures } from './edge-gestures';
import { GuardedRouteScreen, RouteScreen } from './route-screen';
import { ServiceRoute } from './service/service-route';

const Stack = createNativeStackNavigator<PosRouteParams>();
const STACK_ROUTES = (Object.keys(ROUTES) as RouteName[]).filter((name) => name !== 'Floor' && name !== 'Register');

/** The app bar, and under it every page that was opened. */
export function MainStack() {
  const shell = useShell();
  return (
    <UnderMenu>
      <PersistentBar status={shell.barStatus} />
      <EdgeGestures>
        <Stack.Navigator initialRouteName={shell.startOnHub ? 'Hub' : 'Home'} screenOptions={optionsOf}>
          {STACK_ROUTES.filter((name) => hasRoute(shell, name)).map((name) => (
            <Stack.Screen
              key={name}
              name={name}
              component={COMPONENTS[name] ?? GuardedRouteScreen}
              initialParams={name === 'Service' ? NO_PARAMS : undefined}
            />
          ))}
        </Stack.Navigator>
      </EdgeGestures>
    </UnderMenu>
  );
}

/** In a browser the Tab key would still find the buttons that the open menu covers. */
function UnderMenu({ children }: { children: ReactNode }) {
  const covered = { inert: useDrawerStatus() === 'open' } as ViewProps;
  return (
    <View {...covered} style={styles.main}>
      {children}
    </View>
  );
}

/**
 * A navigator inside a route heeds each parameter object once, but a screen may ask for a table again with the object
 * that it used before. Where there are initial parameters, each request is copied into an object of its own.
 */
const NO_PARAMS = {} as PosRouteParams['Service'];

/** Home has no guard: there is nowhere to lead back to from it. */
const COMPONENTS: Partial<Record<RouteName, typeof GuardedRouteScreen>> = {
  Home: RouteScreen,
  Service: ServiceRoute,
};

const optionsOf = ({ route: { name, params } }: { route: RouteProp<PosRouteParams> }) => ({
  headerShown: false,
  animation: ROUTES[name].kind === 'secondary' ? ('default' as const) : ('none' as const),
  title:
    name === 'WorkCreate' && (params as PosRouteParams['WorkCreate'])?.kind === 'task' ? 'Nuova mansione' : undefined,
});

const styles = StyleSheet.create({ main: { flex: 1, backgroundColor: colors.background } });
