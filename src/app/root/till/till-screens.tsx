import { goToWorkLabel } from '../../../accounts/access/work-menu';
import { CallsScreen } from '../../../calls/history/calls-screen';
import { SellGiftCardDialog } from '../../../checkout/gift-cards/sell-gift-card-dialog';
import { customerDisplay } from '../../../display/state/display-store';
import { FloorScreen } from '../../../orders/floor/floor-screen';
import { CounterGuard } from '../../../register/screen/counter-guard';
import { RegisterScreen } from '../../../register/screen/register-screen';
import { HomeScreen } from '../../../shell/home/home-screen';
import { handsFree } from '../../../platform/hands-free/index';
import type { PosScreens, ScreenProps } from '../../../ui/routes/pos-screens';
import { PosMenu } from '../../../shell/side-menu/pos-menu';
import { useShell } from '../../../ui/navigation/shell';
import { useLocalStack } from '../local-stack-context';
import { CUSTOMER_SCREENS } from './screens/customer-screens';
import { DOCUMENT_SCREENS } from './screens/document-screens';
import { HUB_SCREENS } from './screens/hub-screens';
import { ORDER_SCREENS } from './screens/order-screens';
import { WORK_SCREENS } from './screens/work-screens';
import { useTillWork } from './use-till-work';

function Home({ locationId }: ScreenProps['Home']) {
  const { db } = useLocalStack();
  const { open, label } = useTillWork(db, locationId);
  return <HomeScreen db={db} canUseWork={open} workLabel={goToWorkLabel(label)} />;
}

function Register({ orderId, openFulfillment }: ScreenProps['Register']) {
  const { db, engine } = useLocalStack();
  return (
    <CounterGuard db={db} orderId={orderId}>
      <RegisterScreen
        db={db}
        engine={engine}
        orderId={orderId}
        openFulfillment={openFulfillment}
        tellDisplay={customerDisplay.fromRegister}
      />
    </CounterGuard>
  );
}

function Floor({ locationId }: ScreenProps['Floor']) {
  const { db, engine } = useLocalStack();
  return <FloorScreen db={db} engine={engine} locationId={locationId} />;
}

function Calls({ locationId }: ScreenProps['Calls']) {
  const { db, engine } = useLocalStack();
  return <CallsScreen db={db} engine={engine} locationId={locationId} />;
}

/** The screen of every route. One that isn't here can't be reached, and no menu offers it. */
export const TILL_SCREENS: PosScreens = {
  Home,
  Floor,
  Register,
  Calls,
  ...ORDER_SCREENS,
  ...DOCUMENT_SCREENS,
  ...CUSTOMER_SCREENS,
  ...HUB_SCREENS,
  ...WORK_SCREENS,
};

export function TillMenu() {
  const { db } = useLocalStack();
  const work = useTillWork(db, useShell().locationId);
  return <PosMenu db={db} work={work} callerId={handsFree !== null} SellGiftCardDialog={SellGiftCardDialog} />;
}
