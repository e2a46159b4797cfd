import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { CheckoutTill } from './checkout-till';
import { readSelectedTerminal } from './selected-terminal';

let opener: (() => void) | null = null;

export function setCashDrawerOpener(open: () => void): void {
  opener = open;
}

export const openCashDrawer = (): void => opener?.();

/** What is taken this way goes into the drawer. */
const DRAWER_METHODS: readonly PaymentMethod[] = ['cash', 'bankTransfer', 'checks'];

export const goesIntoDrawer = (method: PaymentMethod): boolean => DRAWER_METHODS.includes(method);

/** Unless the till is set up to leave it to the operator. */
export function openTillDrawer({ db, locationId, openCashDrawer: open }: CheckoutTill): void {
  if (readSelectedTerminal(db, locationId)?.autoOpenDrawer !== false) open();
}
