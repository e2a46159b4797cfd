import type { ServerReceipt } from '../../api/operations/payments/receipts';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { isFiscalHubDevice } from '../../store/catalogue/readers/tills';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { serverReceiptAmong, serverStatusOf } from '../fiscal/admission/old-document';
import { isFromElsewhere, jobLocationOf } from '../fiscal/job-location';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerTakeBackRerouted } from '../ledger/ledger-moves';
import { ledgerEntry, ledgerFailed, ledgerNeedsCheck, ledgerQueued } from '../ledger/ledger-reads';
import { closeFromServer } from '../stack/close-from-server';
import { takeUpLooseJobs } from '../stack/recover-ledger';
import type { ReceiptServer } from '../stack/print-stack-deps';
import type { StackCore } from '../stack/stack-core';
import { noteReceiptsTakenOver, settleOwedReceipts } from './receipts-taken-over';

/** How often somebody should ask for it. */
export const RECEIPT_RECONCILE_INTERVAL_MS = 300_000;

const PAYMENTS_PER_QUESTION = 100;

/**
 * Offers again what nothing has taken to a printer yet, and closes those that failed here but ended
 * elsewhere. Answers how many failed ones are left for the operator.
 */
export function createReconciliation(core: StackCore): () => Promise<number> {
  const { db, locationId, terminalId, server, holders, isStopped } = core;
  let running: Promise<number> | null = null;

  const isAtRest = ({ id, kind }: PrintLedgerEntry) => isUploadableKind(kind) && !holders.isOnItsWay(id);
  const openDocuments = () => ledgerFailed(db).filter(isAtRest);
  /** Where another till is the hub now, somebody has answered there. */
  const askedAbout = () => ledgerNeedsCheck(db).filter(isAtRest);
  /** They may come out there meanwhile. */
  const waitingElsewhere = () => ledgerQueued(db).filter((job) => isAtRest(job) && isFromElsewhere(job, locationId));

  async function reconcile(): Promise<number> {
    if (isStopped()) return 0;
    try {
      if (isFiscalHubDevice(db, locationId, terminalId)) ledgerTakeBackRerouted(db, locationId);
      takeUpLooseJobs(core);
      if (server) await askCloud(server);
    } catch (error) {
      log.warn('stampa fiscale: giro col server non riuscito', messageOf(error));
    }
    return onceDiskIsWell(() => openDocuments().length);
  }

  async function askCloud(cloud: ReceiptServer): Promise<void> {
    await closeEnded(core, cloud, [...openDocuments(), ...askedAbout(), ...waitingElsewhere()], isAtRest);
    await noteReceiptsTakenOver(core, cloud);
    await settleOwedReceipts(core, cloud);
  }

  return () => (running ??= reconcile().finally(() => (running = null)));
}

type Ledger = Pick<StackCore, 'db' | 'locationId'>;

/** Closes the documents that came out elsewhere, or were given up there. */
export async function closeEnded(
  { db, locationId }: Ledger,
  cloud: ReceiptServer,
  open: readonly PrintLedgerEntry[],
  isAtRest: (document: PrintLedgerEntry) => boolean = () => true,
): Promise<void> {
  const receipts = await statesOf(cloud, locationId, open);
  let closed = 0;
  for (const document of open) {
    const { id } = document;
    const receipt = serverReceiptAmong(receipts, document);
    const status = serverStatusOf(receipt);
    if (status !== 'issued' && status !== 'discarded') continue;
    // It may be on paper all the same.
    if (status === 'discarded' && document.status === 'needs_check') continue;
    // The operator may have decided in the meantime.
    if (ledgerEntry(db, id)?.status !== document.status || !isAtRest(document)) continue;
    closeFromServer(db, id, status, receipt);
    closed++;
  }
  if (closed > 0) log.info('stampa fiscale: avvisi chiusi dal server', closed);
}

/** Each location is asked for its own. */
async function statesOf(
  cloud: ReceiptServer,
  locationId: string,
  documents: readonly PrintLedgerEntry[],
): Promise<ServerReceipt[]> {
  const states: ServerReceipt[] = [];
  const ownerOf = ({ payload }: PrintLedgerEntry) => jobLocationOf(payload) ?? locationId;
  for (const owedBy of new Set(documents.map(ownerOf))) {
    const owed = documents.filter((document) => ownerOf(document) === owedBy);
    const paymentIds = [...new Set(owed.map(({ subjectId }) => subjectId))];
    for (let from = 0; from < paymentIds.length; from += PAYMENTS_PER_QUESTION) {
      states.push(...(await cloud.receiptStates(owedBy, paymentIds.slice(from, from + PAYMENTS_PER_QUESTION))));
    }
  }
  return states;
}
