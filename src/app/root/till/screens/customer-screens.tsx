import { CustomersScreen } from '../../../../customers/list/customers-screen';
import { CustomerScreen } from '../../../../customers/page/customer-screen';
import type { PosScreens } from '../../../../ui/routes/pos-screens';

export const CUSTOMER_SCREENS = { Customers: CustomersScreen, Customer: CustomerScreen } satisfies PosScreens;
