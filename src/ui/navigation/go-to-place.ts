import { CommonActions } from '@react-navigation/native';
import type { RouteName } from '../routes/route-params';
import { posNavigationRef } from './pos-navigation-ref';

/** What lies above Home when a place of the side menu is in front. */
function routesAboveHome(name: RouteName): { name: string; params?: object }[] {
  if (name === 'Home') return [];
  return [name === 'Floor' ? { name: 'Service', params: { screen: name } } : { name }];
}

/** Sends the operator to a place of the side menu, whatever lies open. */
export function goToPlace(name: RouteName): void {
  if (!posNavigationRef.isReady()) return;
  // Inside the side drawer lies one stack, which holds every page.
  const stack = posNavigationRef.getRootState()!.routes[0]!.state!;
  // Home stays the one it was: drawn anew, it would be a part of the time that every page takes to open.
  const key = stack.routes.find((route) => route.name === 'Home')?.key;
  const routes = [{ name: 'Home', key }, ...routesAboveHome(name)];
  posNavigationRef.dispatch({ ...CommonActions.reset({ routes, index: routes.length - 1 }), target: stack.key });
}
