import { CommonActions } from '@react-navigation/native';
import type { RouteName } from '../routes/route-params';
import { focusedLeaf } from '../routes/nav-state';
import { posNavigationRef } from './pos-navigation-ref';

/** Takes pages out of the stack, wherever they lie in it; those that hold something unsaved ask first. */
export function closePages(goes: (page: RouteName) => boolean): void {
  const stack = posNavigationRef.getRootState()!.routes[0]!.state!;
  const left: { name: string }[] = stack.routes.filter((route) => !goes(focusedLeaf({ routes: [route] })));
  const routes = left.length > 0 ? left : [{ name: 'Home' }];
  posNavigationRef.dispatch({ ...CommonActions.reset({ routes, index: routes.length - 1 }), target: stack.key });
}
