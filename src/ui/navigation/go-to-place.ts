import { CommonActions } from '@react-navigation/native';
import type { RouteName } from '../routes/route-params';
import { posNavigationRef } from './pos-navigation-ref';

/** The stack with a place of the side menu in front: Home alone, or the place above Home. */
export function menuResetRoutes(name: RouteName): { name: RouteName; params?: object }[] {
  if (name === 'Home') return [{ name }];
  return [{ name: 'Home' }, name === 'Floor' ? { name: 'Service', params: { screen: name } } : { name }];
}

/** Sends the operator to a place of the side menu, whatever lies open. */
export function goToPlace(name: RouteName): void {
  if (!posNavigationRef.isReady()) return;
  const routes = menuResetRoutes(name);
  // Inside the side drawer lies one stack, which holds every page.
  const target = posNavigationRef.getRootState()!.routes[0]!.state!.key;
  posNavigationRef.dispatch({ ...CommonActions.reset({ routes, index: routes.length - 1 }), target });
}
