import { replaceCatalog } from '../store/catalogue/catalogue-store';
import type { CatalogCardTerminal, CatalogTerminal } from '../store/catalogue/records';
import { openTillDb } from '../store/db/open-till';
import type { LocalDb } from '../store/local-db';
import { writeSessionChoice } from '../store/settings/session-choice';

export const TILL = {
  id: 'till',
  name: 'Cassa',
  code: 'CASSA-0012',
  posId: 'pos',
  amountExchangeMode: 'ecr17',
  cardCloudDevice: null,
} as CatalogTerminal;

export const TERMINAL = {
  id: 'pos',
  name: 'POS banco',
  enabled: true,
  ip: '127.0.0.1',
  port: 9105,
  tid: '12345678',
} as CatalogCardTerminal;

/** An empty till that charges cards on one terminal. */
export function tillWithCardTerminal(
  terminal: Partial<CatalogCardTerminal> = {},
  till: Partial<CatalogTerminal> = {},
): LocalDb {
  const db = openTillDb(':memory:');
  writeSessionChoice(db, { locationId: 'here', terminalId: TILL.id, menuId: 'menu' });
  replaceCatalog(db, 'terminal', 'here', [{ id: TILL.id, payload: { ...TILL, ...till } }], '');
  replaceCatalog(db, 'cardTerminal', 'here', [{ id: TERMINAL.id, payload: { ...TERMINAL, ...terminal } }], '');
  return db;
}
