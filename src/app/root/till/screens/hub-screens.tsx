import { FiscalCloseScreen } from '../../../../hub/fiscal-close/fiscal-close-screen';
import { HubScreen } from '../../../../hub/hub-screen';
import type { PosScreens } from '../../../../ui/routes/pos-screens';

export const HUB_SCREENS = { Hub: HubScreen, FiscalClose: FiscalCloseScreen } satisfies PosScreens;
