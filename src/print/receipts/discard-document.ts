import { messageOf } from '../../domain/message-of';
import { serverKindOf } from '../fiscal/admission/old-document';
import { isUnheardVoid } from '../fiscal/unheard-void';
import { jobLocationOf } from '../fiscal/job-location';
import type { FiscalQueue } from '../fiscal/queue/fiscal-queue';
import { isUploadableKind } from '../ledger/ledger-entry';
import { ledgerEntry } from '../ledger/ledger-reads';
import { closeFromServer } from '../stack/close-from-server';
import type { StackCore } from '../stack/stack-core';
import {
  done,
  IN_ANOTHER_ACTION,
  notFailedText,
  refused,
  UNKNOWN_DOCUMENT,
  type ReceiptActionResult,
} from './action-result';
import { SERVER_SILENT_TEXT } from './receipt-server';

const AT_THE_PRINTER: readonly string[] = ['queued', 'printing'];

/** Has the cloud give up a document that never printed, if it knows of it at all. */
export function createDiscard(core: StackCore, withdraw: FiscalQueue['withdraw']) {
  const { db, locationId, server, holders } = core;

  return async (id: string, reason: string | null): Promise<ReceiptActionResult> => {
    const document = ledgerEntry(db, id);
    if (!document || !isUploadableKind(document.kind)) return refused(UNKNOWN_DOCUMENT);
    if (AT_THE_PRINTER.includes(document.status) || holders.isOnItsWay(id)) return refused('il documento è in stampa');
    if (document.status !== 'failed') return refused(notFailedText(document));
    if (holders.holderOf(id) === 'operator') return refused(IN_ANOTHER_ACTION);
    const isUnheard = isUnheardVoid(db, document);
    if (!server && !isUnheard) return refused(SERVER_SILENT_TEXT);

    const hold = holders.take(id, 'operator');
    try {
      const owedBy = jobLocationOf(document.payload) ?? locationId;
      const { subjectId: paymentId } = document;
      if (!isUnheard) {
        await server!.discard({ locationId: owedBy, paymentId, kind: serverKindOf(document), reason });
      }
      withdraw(id);
      closeFromServer(db, id, 'discarded');
      return done('scartato');
    } catch (error) {
      return refused(messageOf(error));
    } finally {
      holders.release(hold);
    }
  };
}
