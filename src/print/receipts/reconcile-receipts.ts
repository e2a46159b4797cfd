import type { ServerReceipt } from '../../api/operations/payments/receipts';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { iAmFiscalHub } from '../../store/catalogue/readers/tills';
import { serverReceiptAmong, serverStatusOf } from '../fiscal/admission/old-document';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerTakeBackRerouted } from '../ledger/ledger-moves';
import { ledgerEntry, ledgerFailed, ledgerQueued } from '../ledger/ledger-reads';
import { closeFromServer } from '../stack/close-from-server';
import { toHubEntry } from '../stack/hub-entry';
import type { ReceiptServer } from '../stack/print-stack-deps';
import type { StackCore } from '../stack/stack-core';

/** How often somebody should ask for it. */
export const RECEIPT_RECONCILE_INTERVAL_MS = 300_000;

const PAYMENTS_PER_QUESTION = 100;

/**
 * Offers again the fiscal documents that nothing has taken to a printer yet, and closes those that failed here but ended
 * elsewhere. Answers how many failed ones are left for the operator.
 */
export function createReconciliation(core: StackCore): () => Promise<number> {
  const { db, locationId, terminalId, server, holders, isStopped, enqueue } = core;
  let running: Promise<number> | null = null;

  const isAtRest = ({ id, kind }: PrintLedgerEntry) => isUploadableKind(kind) && !holders.isOnItsWay(id);
  const openDocuments = () => ledgerFailed(db).filter(isAtRest);

  async function reconcile(): Promise<number> {
    if (isStopped()) return 0;
    try {
      if (iAmFiscalHub(db, locationId, terminalId)) ledgerTakeBackRerouted(db);
      offerQueued();
      if (server) await closeEnded(server);
    } catch (error) {
      log.warn('stampa fiscale: giro col server non riuscito', messageOf(error));
    }
    return openDocuments().length;
  }

  function offerQueued(): void {
    for (const document of ledgerQueued(db).filter(isAtRest)) {
      enqueue(toHubEntry(document), { waitForOutcome: false }).catch((error) =>
        log.warn('stampa fiscale: documento in attesa del server non riaccodato', document.id, messageOf(error)),
      );
    }
  }

  async function closeEnded(cloud: ReceiptServer): Promise<void> {
    const open = openDocuments();
    const receipts = await statesOf(cloud, [...new Set(open.map(({ subjectId }) => subjectId))]);
    let closed = 0;
    for (const document of open) {
      const { id } = document;
      const receipt = serverReceiptAmong(receipts, document);
      const status = serverStatusOf(receipt);
      if (status !== 'issued' && status !== 'discarded') continue;
      // The operator may have decided in the meantime.
      if (ledgerEntry(db, id)?.status !== 'failed' || holders.isOnItsWay(id)) continue;
      closeFromServer(db, id, status, receipt);
      closed++;
    }
    if (closed > 0) log.info('stampa fiscale: avvisi chiusi dal server', closed);
  }

  async function statesOf(cloud: ReceiptServer, paymentIds: readonly string[]): Promise<ServerReceipt[]> {
    const states: ServerReceipt[] = [];
    for (let from = 0; from < paymentIds.length; from += PAYMENTS_PER_QUESTION) {
      states.push(...(await cloud.receiptStates(locationId, paymentIds.slice(from, from + PAYMENTS_PER_QUESTION))));
    }
    return states;
  }

  return () => (running ??= reconcile().finally(() => (running = null)));
}
