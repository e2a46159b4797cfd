import type { LocalDb } from '../../store/local-db';
import { settleOwedReceipt } from '../ledger/owed-receipts';
import type { ReceiptActionResult } from '../receipts/action-result';
import type { PrintStack } from '../stack/print-stack';
import { askToDiscard, checkDocument } from './document-in-doubt';

export type SettlingStack = Pick<PrintStack, 'ledger' | 'receipts'>;

interface JobAnswer {
  label: string;
  printsAgain?: true;
  /** The answer is given in a window of its own. */
  asksMore?: true;
  /** What the cloud is asked about answers later, in a sentence for the operator. */
  run(stack: SettlingStack, jobId: string, db: LocalDb): void | Promise<ReceiptActionResult>;
}

const printsAgain = true;

/** What somebody can say about a print job that didn't simply come out. */
const JOB_ANSWERS = {
  isNotOut: { label: 'No, ristampa', printsAgain, run: ({ ledger }, id) => ledger.markQueued(id) },
  isOut: { label: 'Sì, è uscito', run: ({ ledger }, id) => ledger.markCompleted(id) },
  // The cloud may know it already, and who has it in hand reads its number there.
  checkDocument: {
    label: 'Controlla',
    asksMore: true,
    run: ({ ledger }, id) => checkDocument(ledger, id),
  },
  printSheet: { label: 'Ristampa', printsAgain, run: ({ ledger }, id) => ledger.markQueued(id) },
  dropSheet: { label: 'Non serve più', run: ({ ledger }, id) => ledger.markCompleted(id) },
  printDocument: { label: 'Ristampa', printsAgain, run: ({ receipts }, id) => receipts.printNow(id) },
  // It may take the money back with it.
  discardDocument: { label: 'Scarta', asksMore: true, run: ({ ledger }, id) => askToDiscard(ledger, id) },
  printWithoutLottery: {
    label: 'Ristampa senza codice',
    run: ({ receipts }, id) => receipts.reprintWithoutLottery(id),
  },
  leaveToHub: { label: 'Stampa sulla RT dell’hub', run: ({ receipts }, id) => receipts.reroute([id]) },
  isSettled: { label: 'È sistemato', run: (_stack, id, db) => settleOwedReceipt(db, id) },
} satisfies Record<string, JobAnswer>;

export type JobAnswerName = keyof typeof JOB_ANSWERS;

export const jobAnswer = (name: JobAnswerName): JobAnswer => JOB_ANSWERS[name];
