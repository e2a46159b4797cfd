import { goToWorkLabel } from '../../../accounts/access/work-menu';
import { SellGiftCardDialog } from '../../../checkout/gift-cards/sell-gift-card-dialog';
import { customerDisplay } from '../../../display/state/display-store';
import { FloorScreen } from '../../../orders/floor/floor-screen';
import { RegisterScreen } from '../../../register/screen/register-screen';
import { HomeScreen } from '../../../shell/home/home-screen';
import { handsFree } from '../../../platform/hands-free/index';
import { Rehearsed } from '../../../ui/pages/rehearsed';
import { lazyScreens } from '../../../ui/pages/lazy-screens';
import type { PosScreens, ScreenProps } from '../../../ui/routes/pos-screens';
import { PosMenu } from '../../../shell/side-menu/pos-menu';
import { useTillWork } from './use-till-work';

function Home() {
  const { open, label } = useTillWork();
  return (
    <>
      <HomeScreen canUseWork={open} workLabel={goToWorkLabel(label)} />
      <Rehearsed>
        <Register orderId={null} openFulfillment={false} />
      </Rehearsed>
    </>
  );
}

const Register = (asked: ScreenProps['Register']) => (
  <RegisterScreen {...asked} tellDisplay={customerDisplay.fromRegister} />
);

/**
 * The screen of every route. One that isn't here can't be reached, and no menu offers it. Serving guests needs the first
 * three; the others wait for somebody to open them.
 */
export const TILL_SCREENS: PosScreens = {
  Home,
  Floor: FloorScreen,
  Register,
  ...lazyScreens(
    async () => (await import('./screens/order-screens')).ORDER_SCREENS,
    'Orders',
    'OrderSummary',
    'Takeaway',
    'Delivery',
  ),
  ...lazyScreens(async () => (await import('./screens/customer-screens')).CUSTOMER_SCREENS, 'Customers', 'Customer'),
  ...lazyScreens(async () => (await import('./screens/document-screens')).DOCUMENT_SCREENS, 'Documents', 'Document'),
  ...lazyScreens(async () => (await import('./screens/call-screens')).CALL_SCREENS, 'Calls'),
  ...lazyScreens(async () => (await import('./screens/hub-screens')).HUB_SCREENS, 'Hub', 'FiscalClose'),
  ...lazyScreens(
    async () => (await import('./screens/work-screens')).WORK_SCREENS,
    'Work',
    'WorkDetail',
    'WorkCreate',
    'WorkCompile',
    'WorkChecklists',
    'WorkChecklist',
    'AssetScan',
    'AssetDetail',
    'AssetFault',
    'NfcTags',
    'WebPanel',
  ),
};

export function TillMenu() {
  const work = useTillWork();
  return <PosMenu work={work} callerId={handsFree !== null} SellGiftCardDialog={SellGiftCardDialog} />;
}
