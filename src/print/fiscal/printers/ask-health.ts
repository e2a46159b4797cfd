import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import { isHouseTimeSure } from '../../../store/server-clock';
import { ledgerDayBegan } from '../../ledger/ledger-reads';
import type { StackCore } from '../../stack/stack-core';
import type { HealthAnswer } from './printer-readings';

const DAY_MS = 86_400_000;

/** How the printer is, by its own word and by what the till has printed on it. Null when it can't say. */
export async function askHealth(
  { db, now }: Pick<StackCore, 'db' | 'now'>,
  adapter: FiscalAdapter,
  printerId: string,
): Promise<HealthAnswer | null> {
  if (!adapter.queryHealth) return null;
  let closureDueAt: string | null = null;
  const health = await adapter.queryHealth((zNumber) => {
    const began = ledgerDayBegan(db, printerId, zNumber);
    if (!isHouseTimeSure() || began === null) return false;
    closureDueAt = new Date(Date.parse(began) + DAY_MS).toISOString();
    return now().getTime() - Date.parse(began) > DAY_MS;
  });
  return { health, detail: (await adapter.healthDetail?.()) ?? null, closureDueAt };
}
