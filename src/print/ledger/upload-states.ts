import type { LocalDb } from '../../store/local-db';
import type { CommandState } from '../../sync/outbox/queue/command-state';
import { receiptUploadTargetOf } from '../../sync/send/receipt-upload-target';
import type { PrintLedgerEntry } from './ledger-entry';

type Document = Pick<PrintLedgerEntry, 'kind' | 'subjectId'>;

const keyOf = ({ kind, subjectId }: Document) => `${kind} ${subjectId}`;

/** Where the last report of a document's numbers stands, as long as the cloud hasn't taken it. */
export function uploadStates(db: LocalDb): (document: Document) => CommandState | undefined {
  const reports = db.all<{ variables: string; state: CommandState }>(
    `SELECT variables, state FROM outbox_command
      WHERE state IN ('pending', 'sending', 'flagged', 'parked', 'discarded') AND kind = 'recordPrintedReceipt'
      ORDER BY seq`,
  );
  const states = new Map<string, CommandState>();
  for (const { variables, state } of reports) {
    const document = receiptUploadTargetOf(variables);
    if (document) states.set(keyOf(document), state);
  }
  return (document) => states.get(keyOf(document));
}
