import {
  createNavigatorFactory,
  StackActions,
  TabRouter,
  useNavigationBuilder,
  type TabRouterOptions,
} from '@react-navigation/native';
import { useState, type ReactNode } from 'react';
import { KeptScreen, KeptScreens } from './kept-screens';

/** Back leads to the screen shown before, and pages are opened from here as from every other screen. */
const ServiceRouter = (options: TabRouterOptions) => ({
  ...TabRouter({ ...options, backBehavior: 'history' }),
  actionCreators: StackActions,
});

/** Its screens are drawn when first shown, then all of them stay alive. */
function ServiceNavigator({ children }: { children: ReactNode }) {
  const { state, descriptors, render } = useNavigationBuilder(ServiceRouter, { children });
  const front = state.routes[state.index]!.key;
  const [shown, setShown] = useState([front]);
  if (!shown.includes(front)) setShown([...shown, front]);

  return render(
    <KeptScreens>
      {shown.map((key) => (
        <KeptScreen key={key} visible={key === front}>
          {descriptors[key]!.render()}
        </KeptScreen>
      ))}
    </KeptScreens>,
  );
}

export const createServiceNavigator = createNavigatorFactory(ServiceNavigator);
