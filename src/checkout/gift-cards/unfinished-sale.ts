import { parseJson } from '../../domain/json';
import type { LocalDb } from '../../store/local-db';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { clearSetting, readSetting, writeSetting } from '../../store/settings/settings';
import type { GiftCardWish } from './gift-card-wish';

// Until the guest has the code of a card that they paid for, only the call that sold it can tell it again.

interface UnfinishedSale {
  commandId: string;
  sale: GiftCardWish;
}

const KEY = SETTING_KEYS.giftCardSale;

export const readUnfinishedSale = (db: LocalDb) => parseJson(readSetting(db, KEY)) as UnfinishedSale | null;

export function noteUnfinishedSale(db: LocalDb, { commandId, sale }: UnfinishedSale): void {
  const { amountCents, typedAmount, method, email } = sale;
  writeSetting(db, KEY, JSON.stringify({ commandId, sale: { amountCents, typedAmount, method, email } }));
}

export const forgetUnfinishedSale = (db: LocalDb): void => clearSetting(db, KEY);
