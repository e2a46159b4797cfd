import type { PrintLedgerEntry } from '../../print/ledger/ledger-entry';
import type { PrintAnswer } from '../../print/sheets/copy-printing';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';

const LOOK_AGAIN_MS = 500;
const PATIENCE_MS = 30_000;

interface AwaitedReceipt {
  print(): PrintAnswer;
  readCopy(): Pick<PrintLedgerEntry, 'status' | 'error'> | null;
  sleep(ms: number): Promise<void>;
}

/** Why the receipt of a gift card isn't on paper, or null once it is. */
export async function receiptFailure({ print, readCopy, sleep }: AwaitedReceipt): Promise<string | null> {
  const answer = await onceDiskIsWell(print);
  if (answer.status === 'skipped') return answer.reason;
  for (let waitedMs = 0; waitedMs <= PATIENCE_MS; waitedMs += LOOK_AGAIN_MS) {
    const copy = await onceDiskIsWell(readCopy);
    if (copy?.status === 'completed') return null;
    if (copy?.status === 'failed' || copy?.status === 'needs_check') return copy.error || 'stampa non riuscita';
    await sleep(LOOK_AGAIN_MS);
  }
  return 'la stampante non ha risposto in tempo';
}
