import type { GraphqlExecutor } from '../../../api/graphql-executor';
import { PosCustomersDocument } from '../../../api/operations/customers';
import type { ServerCustomer } from '../../../api/operations/customers';
import { log } from '../../../platform/log';
import { carryEditsAcceptedSince } from '../../customers/catalogue-copies';
import type { LocalDb } from '../../local-db';
import { SETTING_KEYS, settingKeyFor } from '../../settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../settings/settings';
import { catalogCount } from '../catalogue-store';
import { betweenFrames } from '../pauses';
import type { CatalogCustomer } from '../records';
import { prepareReplacement } from '../replacement';
import { failed } from '../sync-result';
import type { SyncResult } from '../sync-result';
import { dropSettledCopies } from './settled-copies';

export const CUSTOMER_REFRESH_MAX_AGE_MS = 600_000;

type Clock = () => number;

export async function syncCustomers(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  clock: Clock = Date.now,
): Promise<SyncResult> {
  try {
    const startedAt = clock();
    const { customers } = await executor.execute(PosCustomersDocument, { locationId });
    log.info('clienti: scaricati dal server', `${customers.length} in ${clock() - startedAt} ms`);

    const held = catalogCount(db, 'customer', locationId);
    if (customers.length === 0 && held > 0) {
      log.warn('catalogo: elenco clienti vuoto dal server, non applicato', `${held} anagrafiche locali conservate`);
      return { status: 'refused' };
    }
    const compareStart = clock();
    const rows = customers.map((customer) => ({ id: customer.id, payload: toCatalogCustomer(customer) }));
    const replacement = await betweenFrames(prepareReplacement(db, 'customer', locationId, rows));
    const syncedAt = clock();
    const comparison = `confronto in ${syncedAt - compareStart} ms`;

    db.transaction(() => {
      replacement.write(isoTime(syncedAt));
      carryEditsAcceptedSince(db, 'customer', locationId, isoTime(startedAt));
      // Earlier tills compared with a second copy of the whole list.
      clearSetting(db, settingKeyFor(SETTING_KEYS.customerSnapshot, locationId));
      writeSetting(db, settingKeyFor(SETTING_KEYS.customerSync, locationId), isoTime(syncedAt));
      const dropped = dropSettledCopies(db, 'customer', locationId, isoTime(startedAt));
      if (dropped > 0) log.info('clienti: tolte le copie che il server non elenca più', dropped);
    });
    if (held > 0 && replacement.changes === 0) {
      log.info('clienti: elenco invariato, niente riscrittura', comparison);
      return { status: 'applied', summary: `${rows.length} clienti, invariati` };
    }
    log.info('clienti: elenco riscritto', `${replacement.changes} righe in ${clock() - syncedAt} ms, ${comparison}`);
    return { status: 'applied', summary: `${rows.length} clienti` };
  } catch (error) {
    return failed(error);
  }
}

/** For screens that open often: asks the server only when the last list is older than `maxAgeMs`. */
export async function refreshCustomersIfStale(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  clock: Clock = Date.now,
  maxAgeMs = CUSTOMER_REFRESH_MAX_AGE_MS,
): Promise<SyncResult> {
  const ageMs = clock() - Date.parse(readSetting(db, settingKeyFor(SETTING_KEYS.customerSync, locationId)) ?? '');
  // A device whose clock was set back has synced in the future: that says nothing about the list.
  if (ageMs >= 0 && ageMs < maxAgeMs) {
    log.info('clienti: giro dal server saltato', `ultimo ${Math.round(ageMs / 1000)} s fa`);
    return { status: 'fresh' };
  }
  return syncCustomers(executor, db, locationId, clock);
}

const isoTime = (ms: number) => new Date(ms).toISOString();

const toCatalogCustomer = (customer: ServerCustomer): CatalogCustomer => ({
  id: customer.id,
  kind: customer.kind === 'lite' ? 'lite' : 'fiscal',
  companyName: customer.companyName ?? null,
  firstName: customer.firstName ?? null,
  lastName: customer.lastName ?? null,
  fiscalCode: customer.fiscalCode ?? null,
  vatNumber: customer.vatNumber ?? null,
  legalStreet: customer.legalStreet ?? null,
  legalHouseNumber: customer.legalHouseNumber ?? null,
  legalPostalCode: customer.legalPostalCode ?? null,
  legalCity: customer.legalCity ?? null,
  legalProvince: customer.legalProvince ?? null,
  pecEmail: customer.pecEmail ?? null,
  sdiRecipientCode: customer.sdiRecipientCode ?? null,
  nickname: customer.nickname ?? null,
  note: customer.note ?? null,
});
