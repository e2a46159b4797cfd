import type { Protection } from '../session/linked-accounts/account-record';

const ROLE_LABELS = new Map([
  ['owner', 'Titolare'],
  ['manager', 'Responsabile'],
  ['cashier', 'Cassiere'],
  ['waiter', 'Cameriere'],
  ['staff', 'Personale'],
  ['employee', 'Dipendente'],
]);

/** A business may have roles of its own: those are called as it calls them. */
export const roleLabel = (roleName: string): string => ROLE_LABELS.get(roleName) ?? roleName;

const PROTECTIONS = {
  pin: { short: 'PIN', long: 'protetto con PIN' },
  password: { short: 'password', long: 'protetto con password' },
  none: { short: 'nessuna protezione', long: 'senza protezione' },
} as const satisfies Record<Protection, object>;

export const protectionShort = (protection: Protection): string => PROTECTIONS[protection].short;
export const protectionLong = (protection: Protection): string => PROTECTIONS[protection].long;

export const accountMeta = (roleName: string | null, protection: string): string =>
  roleName === null ? protection : `${roleLabel(roleName)} · ${protection}`;
