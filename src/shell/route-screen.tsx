import { memo, type ComponentType } from 'react';
import { useShell } from '../ui/navigation/shell';
import type { RouteName } from '../ui/routes/route-params';
import { ROUTES } from '../ui/routes/routes';
import { AreaBoundary } from './area-boundary';

interface Route {
  name: string;
  params?: object;
}

export function RouteScreen({ route: { name, params } }: { route: Route }) {
  const { screens } = useShell();
  const screen = screens[name as Exclude<RouteName, 'Service'>] as ComponentType<object>;
  const own = name === 'Document' ? { document: params } : params;
  return <Drawn {...own} screen={screen} />;
}

/** A screen is drawn again when what it gets changes, and not with everything around it. */
const Drawn = memo(({ screen: Screen, ...props }: { screen: ComponentType<object> }) => <Screen {...props} />);

export function GuardedRouteScreen({ route }: { route: Route }) {
  const { title, area = title } = ROUTES[route.name as RouteName];
  return (
    <AreaBoundary area={area}>
      <RouteScreen route={route} />
    </AreaBoundary>
  );
}
