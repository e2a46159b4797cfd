import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import { isHouseTimeSure } from '../../store/server-clock';
import { LEDGER_PURGE_BATCH, ledgerPurgeExpired } from '../ledger/ledger-retention';
import type { StackCore } from './stack-core';

/** Deletes what has expired, step by step with room for other work between them. Answers how many jobs went. */
export function createLedgerPurge({ db, now, isStopped }: StackCore): () => Promise<number> {
  let running: Promise<number> | null = null;

  async function purge(): Promise<number> {
    let deleted = 0;
    let step = 0;
    try {
      do {
        await pause(0);
        // What was sold tonight may seem a week old.
        if (isStopped() || !isHouseTimeSure()) break;
        step = ledgerPurgeExpired(db, now());
        deleted += step;
      } while (step === LEDGER_PURGE_BATCH);
    } catch (error) {
      log.warn('registro di stampa: conservazione non riuscita', messageOf(error));
    }
    return deleted;
  }

  return () => (running ??= purge().finally(() => (running = null)));
}
