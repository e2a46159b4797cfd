import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { LocalDb } from '../../store/local-db';
import { readSelectedTerminal } from './selected-terminal';

let opener: (() => void) | null = null;

export function setCashDrawerOpener(open: () => void): void {
  opener = open;
}

export const openCashDrawer = (): void => opener?.();

/** What is taken this way goes into the drawer. */
const DRAWER_METHODS: readonly PaymentMethod[] = ['cash', 'bankTransfer', 'checks'];

export const goesIntoDrawer = (method: PaymentMethod): boolean => DRAWER_METHODS.includes(method);

export const tillOpensDrawer = (db: LocalDb, locationId: string): boolean =>
  readSelectedTerminal(db, locationId)?.autoOpenDrawer !== false;
