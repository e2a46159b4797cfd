import { hasRoute, useShell } from '../../ui/navigation/shell';
import { ROUTES } from '../../ui/routes/routes';
import { AreaBoundary } from '../area-boundary';
import { RouteScreen } from '../route-screen';
import { createServiceNavigator } from './service-navigator';

const Service = createServiceNavigator();

/** The floor plan and the register of one service. */
export function ServiceRoute() {
  const shell = useShell();
  return (
    <AreaBoundary area={ROUTES.Service.area!} collectOnExit={false}>
      <Service.Navigator>
        {(['Floor', 'Register'] as const)
          .filter((name) => hasRoute(shell, name))
          .map((name) => (
            <Service.Screen key={name} name={name} component={RouteScreen} />
          ))}
      </Service.Navigator>
    </AreaBoundary>
  );
}
