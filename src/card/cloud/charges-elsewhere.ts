import { parseJson } from '../../domain/json';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { settingKeyFor } from '../../store/settings/setting-keys';
import { readSetting, writeSetting } from '../../store/settings/settings';
import { cardTxById } from '../ledger/card-tx';
import { defaultCardCloudDeps, waitForNews, type CardCloudDeps } from './card-cloud-service';
import { chargeIdIn } from './outcome-news';

/** A charge of the device that was this till before, which may be gone without having recorded the payment. */
export interface ChargeElsewhere {
  id: string;
  /** When this device heard how it ended. */
  heardAt: string;
  maskedPan: string | null;
  /** Somebody has seen to it; the cloud may tell of it again. */
  isSettled?: true;
}

const ASK_AGAIN_MS = 60_000;

const keyOf = (chargeId: string) => settingKeyFor('chargeElsewhere', chargeId);
const write = (db: LocalDb, charge: ChargeElsewhere) => writeSetting(db, keyOf(charge.id), JSON.stringify(charge));

/** Takes a message of the "card-outcomes" topic. Only an approved charge has cost a guest something. */
export async function hearOfCharge(
  db: LocalDb,
  locationId: string,
  message: unknown,
  service: CardCloudDeps = defaultCardCloudDeps,
): Promise<void> {
  const id = chargeIdIn(message);
  const isKnown = () => id === null || cardTxById(db, id) !== null || readSetting(db, keyOf(id)) !== null;
  while (!isKnown()) {
    const view = await service.status(id!, locationId).catch(() => undefined);
    if (view?.status === 'approved' && !isKnown()) {
      write(db, { id: id!, heardAt: houseInstant(), maskedPan: view.maskedPan });
    }
    if (view !== undefined) return;
    await waitForNews(service, id!, ASK_AGAIN_MS);
  }
}

/** Those that somebody has yet to look into. */
export const chargesElsewhere = (db: LocalDb): ChargeElsewhere[] =>
  db
    .all<{ value: string }>('SELECT value FROM local_setting WHERE key GLOB ? ORDER BY rowid', [`${keyOf('')}*`])
    .flatMap(({ value }) => (parseJson(value) as ChargeElsewhere | null) ?? [])
    .filter(({ isSettled }) => !isSettled);

export const settleChargeElsewhere = (db: LocalDb, charge: ChargeElsewhere): void =>
  write(db, { ...charge, isSettled: true });
