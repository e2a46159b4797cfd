import type { RouteName } from './route-params';
import { isRouteName, ROUTES } from './routes';

export interface NavRoute {
  name: string;
  key?: string;
  params?: object;
  /** Of the navigator that the route holds, once it was drawn. */
  state?: NavState;
}

export interface NavState {
  routes: readonly NavRoute[];
  /** The last route is in front when absent. */
  index?: number;
  key?: string;
}

interface Level {
  routes: readonly NavRoute[];
  front: NavRoute;
  index: number;
}

/** From the side drawer down to the page in front. */
function levelsOf(state: NavState | undefined): Level[] {
  const levels: Level[] = [];
  for (let level = state; level; level = levels.at(-1)!.front.state) {
    const index = level.index ?? level.routes.length - 1;
    const front = level.routes[index];
    if (!front) break;
    levels.push({ routes: level.routes, front, index });
  }
  return levels;
}

function routeNameOf({ name, params }: NavRoute): RouteName | null {
  if (name === 'Service') return params && 'screen' in params && params.screen === 'Register' ? 'Register' : 'Floor';
  return isRouteName(name) ? name : null;
}

/** The page in front; Home while nothing was drawn yet. */
export function focusedLeaf(state: NavState | undefined): RouteName {
  const front = levelsOf(state).at(-1)?.front;
  return (front && routeNameOf(front)) ?? 'Home';
}

/** The place to light in the side menu. */
export function menuVoiceOf(state: NavState | undefined): RouteName {
  const own = ROUTES[focusedLeaf(state)].voice;
  if (own) return own;
  const { routes, index } = levelsOf(state).at(-1)!;
  const below = routes.slice(0, index).findLast(({ name }) => isRouteName(name) && ROUTES[name].voice);
  return below ? ROUTES[below.name as RouteName].voice! : 'Home';
}
