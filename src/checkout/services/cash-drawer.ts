import { PAYMENT_METHOD_RULES } from '../../domain/payments/payment-methods';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { CheckoutTill } from './checkout-till';
import { readSelectedTerminal } from './selected-terminal';

let opener: (() => void) | null = null;

export function setCashDrawerOpener(open: () => void): void {
  opener = open;
}

export const openCashDrawer = (): void => opener?.();

export const goesIntoDrawer = (method: PaymentMethod): boolean => PAYMENT_METHOD_RULES[method].taken === 'drawer';

/** Unless the till is set up to leave it to the operator. */
export function openTillDrawer({ db, locationId, openCashDrawer: open }: CheckoutTill): void {
  if (readSelectedTerminal(db, locationId)?.autoOpenDrawer !== false) open();
}
