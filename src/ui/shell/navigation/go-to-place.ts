import { CommonActions } from '@react-navigation/native';
import type { PosRouteParams, RouteName } from '../routes/route-params';
import { posNavigationRef } from './pos-navigation-ref';

type Entry = { name: RouteName; params?: object };

/** The stack with a place of the side menu in front: Home alone, or the place above Home. */
export function menuResetRoutes<Name extends RouteName>(name: Name, params?: PosRouteParams[Name]): Entry[] {
  if (name === 'Home') return [{ name }];
  if (name === 'Floor') return [{ name: 'Home' }, { name: 'Service', params: { screen: 'Floor' } }];
  return [{ name: 'Home' }, params ? { name, params } : { name }];
}

/** Sends the operator to a place of the side menu, whatever lies open. */
export function goToPlace(name: RouteName): void {
  if (!posNavigationRef.isReady()) return;
  const routes = menuResetRoutes(name);
  posNavigationRef.dispatch({ ...CommonActions.reset({ routes, index: routes.length - 1 }), target: stackState().key });
}

/** Of the stack inside the side drawer, which is where every page lies. */
export const stackState = () => posNavigationRef.getRootState()!.routes[0]!.state!;
