import type { GraphqlExecutor } from '../../../api/graphql-executor';
import { PosCustomersDocument, type ServerCustomer } from '../../../api/operations/customers/customers';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import { carryEditsAcceptedSince } from '../../customers/catalogue-copies';
import type { LocalDb } from '../../local-db';
import { houseNow } from '../../server-clock';
import { tillInstant } from '../../till-time';
import { SETTING_KEYS, settingKeyFor } from '../../settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../settings/settings';
import { catalogCount } from '../catalogue-store';
import { betweenFrames } from '../pauses';
import type { CatalogCustomer } from '../records';
import { prepareReplacement } from '../replacement';
import { failed, type SyncResult } from '../sync-result';
import { dropSettledCopies } from './settled-copies';

export const CUSTOMER_REFRESH_MAX_AGE_MS = 600_000;

type Clock = () => number;

const houseMs: Clock = () => houseNow().getTime();

export async function syncCustomers(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  clock: Clock = houseMs,
): Promise<SyncResult> {
  try {
    const askedAt = tillInstant(db);
    const askedMs = steadyNow();
    const { customers } = await executor.execute(PosCustomersDocument, { locationId });
    log.info('clienti: scaricati dal server', `${customers.length} in ${msSince(askedMs)} ms`);

    const held = catalogCount(db, 'customer', locationId);
    if (customers.length === 0 && held > 0) {
      log.warn('catalogo: elenco clienti vuoto dal server, non applicato', `${held} anagrafiche locali conservate`);
      return { status: 'refused' };
    }
    const comparedMs = steadyNow();
    const rows = customers.map((customer) => ({ id: customer.id, payload: toCatalogCustomer(customer) }));
    const replacement = await betweenFrames(prepareReplacement(db, 'customer', locationId, rows));
    const comparison = `confronto in ${msSince(comparedMs)} ms`;
    const writtenMs = steadyNow();
    const syncedAt = isoTime(clock());

    db.transaction(() => {
      replacement.write(syncedAt);
      carryEditsAcceptedSince(db, 'customer', locationId, askedAt);
      // Earlier tills compared with a second copy of the whole list.
      clearSetting(db, settingKeyFor(SETTING_KEYS.customerSnapshot, locationId));
      writeSetting(db, settingKeyFor(SETTING_KEYS.customerSync, locationId), syncedAt);
      const dropped = dropSettledCopies(db, 'customer', locationId, askedAt);
      if (dropped > 0) log.info('clienti: tolte le copie che il server non elenca più', dropped);
    });
    if (held > 0 && replacement.changes === 0) {
      log.info('clienti: elenco invariato, niente riscrittura', comparison);
      return { status: 'applied', summary: `${rows.length} clienti, invariati` };
    }
    log.info('clienti: elenco riscritto', `${replacement.changes} righe in ${msSince(writtenMs)} ms, ${comparison}`);
    return { status: 'applied', summary: `${rows.length} clienti` };
  } catch (error) {
    return failed(error);
  }
}

/** Whether the cloud has said who the location's customers are, be it that there are none yet. */
export const hasCustomerList = (db: LocalDb, locationId: string): boolean =>
  readSetting(db, settingKeyFor(SETTING_KEYS.customerSync, locationId)) !== null;

/** For screens that open often: asks the server only when the last list is older than `maxAgeMs`. */
export async function refreshCustomersIfStale(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  clock: Clock = houseMs,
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

const msSince = (startedMs: number) => Math.round(steadyNow() - startedMs);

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
