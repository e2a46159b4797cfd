import { CustomersScreen } from '../../../../customers/list/customers-screen';
import { CustomerScreen } from '../../../../customers/page/customer-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useTill } from '../../../../ui/navigation/till';

function Customers({ locationId }: ScreenProps['Customers']) {
  const { db, engine } = useTill();
  return <CustomersScreen db={db} engine={engine} locationId={locationId} />;
}

function Customer({ locationId, customerId }: ScreenProps['Customer']) {
  const { db, engine } = useTill();
  return <CustomerScreen db={db} engine={engine} locationId={locationId} customerId={customerId} />;
}

export const CUSTOMER_SCREENS = { Customers, Customer } satisfies PosScreens;
