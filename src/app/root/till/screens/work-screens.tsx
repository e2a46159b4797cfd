import type { ComponentProps } from 'react';
import type { PosScreens } from '../../../../ui/routes/pos-screens';
import { ASSET_SCREENS } from '../../../../works/assets/asset-screens';
import { AssetScanner } from '../../../../works/assets/scanner/asset-scanner';
import { CompileScreen } from '../../../../works/compile/compile-screen';
import { DetailScreen } from '../../../../works/detail/detail-screen';
import { CreateScreen } from '../../../../works/planning/create/create-screen';
import { WorkHome } from '../../../../works/planning/home/work-home';
import { workRouteScreens } from '../../../../works/planning/routes/work-route-screens';
import { WebPanelScreen } from '../../../../works/web-panel/web-panel-screen';

const Compile = (work: Omit<ComponentProps<typeof CompileScreen>, 'Scanner'>) => (
  <CompileScreen {...work} Scanner={AssetScanner} />
);

const PAGES = { Home: WorkHome, Detail: DetailScreen, Create: CreateScreen, Compile };

export const WORK_SCREENS = {
  ...workRouteScreens(PAGES),
  ...ASSET_SCREENS,
  WebPanel: WebPanelScreen,
} satisfies PosScreens;
