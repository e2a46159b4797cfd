import { FiscalCloseScreen } from '../../../../hub/fiscal-close/fiscal-close-screen';
import { HubScreen } from '../../../../hub/hub-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useTill } from '../../../../ui/navigation/till';

function FiscalClose({ locationId }: ScreenProps['FiscalClose']) {
  const { db } = useTill();
  return <FiscalCloseScreen db={db} locationId={locationId} />;
}

export const HUB_SCREENS = { Hub: HubScreen, FiscalClose } satisfies PosScreens;
