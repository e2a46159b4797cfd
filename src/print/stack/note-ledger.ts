import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';

/**
 * Writes what a printer did into the ledger. A move that the ledger refuses is logged and dropped: somebody settled the job
 * in the meantime, and the other jobs still have to print. Answers what `write` did, or undefined when it was refused.
 */
export function noteLedger<Result>(name: string, write: () => Result): Result | undefined {
  try {
    return write();
  } catch (error) {
    log.warn('stampa: transizione del ledger non applicata', name, messageOf(error));
    return undefined;
  }
}
