import { messageOf } from '../../domain/message-of';
import { withoutLotteryCode } from '../../domain/payments/receipt-job/read-payload';
import { log } from '../../platform/log';
import { readTerminalClaimLost } from '../../store/settings/session-choice';
import { serverKindOf } from '../fiscal/admission/old-document';
import { elsewhereText, isFromElsewhere } from '../fiscal/job-location';
import { fiscalPrintersFor } from '../fiscal/printers/own-printers';
import { isUnheardVoid } from '../fiscal/unheard-void';
import { isUploadableKind } from '../ledger/ledger-entry';
import { ledgerMarkPrintNow } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { closeFromServer } from '../stack/close-from-server';
import { toHubEntry } from '../stack/hub-entry';
import type { StackCore } from '../stack/stack-core';
import { CLAIM_LOST_TEXT } from '../texts/off-reasons';
import {
  done,
  IN_ANOTHER_ACTION,
  notFailedText,
  refused,
  UNKNOWN_DOCUMENT,
  type ReceiptActionResult,
} from './action-result';
import { REPRINT_OFFLINE_TEXT } from './receipt-server';

export interface PrintAgain {
  printNow(id: string): Promise<ReceiptActionResult>;
  /** For a receipt that the printer refused with its code: the guest is owed one all the same. */
  reprintWithoutLottery(id: string): Promise<ReceiptActionResult>;
}

/** Prints a document that failed, unless the cloud knows that it came out elsewhere or isn't wanted any more. */
export function createPrintAgain(core: StackCore): PrintAgain {
  const { db, locationId, terminalId, server, holders, enqueue } = core;

  async function printAgain(id: string, payload: string | null = null): Promise<ReceiptActionResult> {
    const document = ledgerEntry(db, id);
    if (!document || !isUploadableKind(document.kind)) return refused(UNKNOWN_DOCUMENT);
    if (document.status !== 'failed') return refused(notFailedText(document));
    if (holders.holderOf(id) === 'operator') return refused(IN_ANOTHER_ACTION);
    if (isFromElsewhere(document, locationId)) return refused(elsewhereText(db, document));
    if (readTerminalClaimLost(db)) return refused(CLAIM_LOST_TEXT);
    if (fiscalPrintersFor(core, document.kind).length === 0) {
      return refused('questa cassa non guida una RT: usa «Stampa sulla RT dell’hub»');
    }
    if (!server) return refused(REPRINT_OFFLINE_TEXT);

    const hold = holders.take(id, 'operator');
    try {
      const { subjectId: paymentId } = document;
      const answer = isUnheardVoid(db, document)
        ? null
        : await server.reprint({ locationId, paymentId, kind: serverKindOf(document), terminalId });
      const now = ledgerEntry(db, id);
      if (now?.status !== 'failed') return refused(notFailedText(now));
      if (answer?.outcome === 'discarded' || answer?.receipt.status === 'discarded') {
        closeFromServer(db, id, 'discarded');
        return done('era già scartato: avviso chiuso');
      }
      if (answer?.receipt.status === 'issued') {
        closeFromServer(db, id, 'issued', answer.receipt);
        return done('risultava già emesso: avviso chiuso');
      }
      ledgerMarkPrintNow(db, id, payload);
    } catch (error) {
      return refused(messageOf(error));
    } finally {
      holders.release(hold);
    }
    enqueue(toHubEntry(ledgerEntry(db, id)!)).catch((error) =>
      log.error('stampa ora: accodamento non riuscito', id, messageOf(error)),
    );
    return done('in coda per la stampa');
  }

  return {
    printNow: (id) => printAgain(id),
    async reprintWithoutLottery(id) {
      const document = ledgerEntry(db, id);
      if (document?.kind !== 'receipt') return refused('questo scontrino non è nel registro di questa cassa');
      const payload = withoutLotteryCode(document.payload);
      return payload === null ? refused('questo scontrino non ha un codice lotteria') : printAgain(id, payload);
    },
  };
}
