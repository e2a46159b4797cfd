import { messageOf } from '../../domain/message-of';
import { onePerApp } from '../../platform/app-memory';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';

/** How soon a disk that failed is tried again. */
const DISK_RETRY_MS = 1000;

const waitingHere = onePerApp(() => ({ writes: 0 }));

/** Whether something has happened of which the ledger doesn't know yet. */
export const isLedgerBehind = (): boolean => waitingHere().writes > 0;

/**
 * Part of a change of the ledger. A move that the ledger refuses is logged and dropped: somebody settled the job in the
 * meantime, and the other jobs still have to print. Answers what `write` did, or undefined when it was refused.
 */
export function unlessSettled<Result>(name: string, write: () => Result): Result | undefined {
  try {
    return write();
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn('stampa: transizione del ledger non applicata', name, messageOf(error));
    return undefined;
  }
}

/**
 * Writes what a printer did into the ledger. It has happened, so a disk that is full gets it as soon as it takes anything:
 * `onWritten` may come late.
 */
export function noteLedger<Result>(
  name: string,
  write: () => Result,
  onWritten: (result: Result) => void = () => {},
): Result | undefined {
  try {
    const result = unlessSettled(name, write);
    if (result !== undefined) onWritten(result);
    return result;
  } catch (error) {
    if (!(error instanceof DiskError)) throw error;
    log.error('stampa: disco pieno o occupato, si riscrive fra un attimo', name, messageOf(error));
    const waiting = waitingHere();
    waiting.writes += 1;
    setTimeout(() => {
      waiting.writes -= 1;
      noteLedger(name, write, onWritten);
    }, DISK_RETRY_MS);
    return undefined;
  }
}
