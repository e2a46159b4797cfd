import { useMemo, type ComponentType } from 'react';
import { AreaBoundary } from '../area/area-boundary';
import { useShell } from '../shell';
import type { RouteName } from './route-params';
import { ROUTES } from './routes';

interface Route {
  name: string;
  params?: object;
}

/** The screen of a route, drawn again when its own facts change and not with everything around it. */
export function RouteScreen({ route: { name, params } }: { route: Route }) {
  const { screens, locationId } = useShell();
  const Screen = screens[name as Exclude<RouteName, 'Service'>] as ComponentType<object>;
  return useMemo(() => {
    const own = name === 'Document' ? { document: params } : params;
    return <Screen {...own} {...{ locationId }} />;
  }, [Screen, locationId, name, params]);
}

export function GuardedRouteScreen({ route }: { route: Route }) {
  const { title, area = title } = ROUTES[route.name as RouteName];
  return (
    <AreaBoundary area={area}>
      <RouteScreen route={route} />
    </AreaBoundary>
  );
}
