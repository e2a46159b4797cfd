import { PaymentMethod } from '../../../api/schema-enums';
import { parseJsonRecord } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import { paymentTerminalIdOf, receiptDocumentOf } from '../../../domain/payments/receipt-job/read-payload';
import { DAY_MS } from '../../../domain/time/time-zone';
import { log } from '../../../platform/log';
import { readLocationHub } from '../../../store/catalogue/readers/tills';
import type { LocalDb } from '../../../store/local-db';
import { readLocalPayment } from '../../../store/payments/local-payment';
import { formerHub, formerHubs } from '../../../store/settings/former-hubs';
import {
  readLastTakenOverAt,
  readSelectedTerminalId,
  readTerminalClaimLost,
} from '../../../store/settings/session-choice';
import { tillInstant, tillNow } from '../../../store/till-time';
import { ledgerEntry } from '../../ledger/ledger-reads';
import type { HubEntry } from '../../stack/hub-entry';
import type { StackCore } from '../../stack/stack-core';
import { enqueueUrgentReceiptRequest } from '../delivery-reports';
import { isWithin } from '../is-within';

// The life of a receipt:
//
//   the till that takes the money   prints it at once if it drives a printer, and reports its numbers right behind the payment;
//                                   without a printer it leaves the receipt to the cloud, which hands it to the hub
//   the hub                         writes it down before it tells the cloud so: from then on it comes out there, or nowhere
//   the printer                     gets it when it is free, however long that takes. If it never answers, its own memory or
//                                   somebody who looks at the paper tells whether it is out
//   the cloud                       hears the numbers, and tells whoever asks
//   the hub after it                gets what the one before never took
//
// Nobody waits for anybody while all is well. But a device without internet goes on selling and printing, also when another has
// taken its place: as the hub, or as this very till. Once it is back, the cloud hands its successor what is on paper already,
// for payments and reports arrive in any order. So for two weeks the successor waits half a minute with what was paid there,
// then asks the cloud, and prints when two minutes have brought no report. What the old device leaves to it prints at once: that
// one asks for it. About what was paid anywhere before it became the hub, and what reaches it two hours late, the successor asks
// the cloud without waiting. Until the cloud answers, none of these print.

/** So long a device that was replaced may be without internet, and print as if it hadn't been. */
export const OTHERS_PRINT_MS = 14 * DAY_MS;
/** How long such a report takes on a good line. */
const REPORT_DELAY_MS = 30_000;
/** On a bad one the cloud has the payment long before. The guest left with the receipt, or the old hub would ask for it. */
const LATEST_REPORT_MS = 120_000;

/** A receipt that another device, which took the money, may have printed as the hub or as this till. */
function mayBePrintedElsewhere(
  { db, locationId, terminalId, now }: Pick<StackCore, 'db' | 'locationId' | 'terminalId' | 'now'>,
  { id, kind, subjectId, payload }: HubEntry,
): boolean {
  if (kind !== 'receipt' || ledgerEntry(db, id)?.urgentAt) return false;
  const payer = paymentTerminalIdOf(payload);
  const since = new Date(now().getTime() - OTHERS_PRINT_MS).toISOString();
  if (payer !== terminalId) return wasHub(db, locationId, payer, since);
  if ((readLastTakenOverAt(db) ?? '') < since) return false;
  // The cloud itself takes the money from a gift card, and the till may hear of it late or never.
  return readLocalPayment(db, subjectId) === null && receiptDocumentOf(payload)?.method !== PaymentMethod.GiftCard;
}

/** The cloud hands nobody the receipts of the hub itself: one that this till still takes for it has been replaced. */
const wasHub = (db: LocalDb, locationId: string, terminalId: string | null, since: string): boolean =>
  terminalId !== null &&
  (formerHubs(db, locationId).some((hub) => hub.terminalId === terminalId && (hub.houseAt ?? hub.at) > since) ||
    readLocationHub(db, locationId)?.fiscalHubTerminalId === terminalId);

export type LateReports = ReturnType<typeof createLateReports>;

export function createLateReports(core: StackCore) {
  const { db, locationId, terminalId, sleep, isStopped, enqueue } = core;

  /** Those that will be offered again. Whoever else offers them meanwhile changes nothing. */
  const waiting = new Set<string>();

  async function offerLater(entry: HubEntry, ms: number): Promise<void> {
    if (waiting.has(entry.id)) return;
    waiting.add(entry.id);
    await sleep(ms);
    waiting.delete(entry.id);
    if (!isStopped()) await enqueue(entry, { waitForOutcome: false });
  }

  function offerAgain(entry: HubEntry, ms = REPORT_DELAY_MS): void {
    offerLater(entry, ms).catch((error) =>
      log.warn('stampa fiscale: documento forse già uscito altrove non riofferto', entry.id, messageOf(error)),
    );
  }

  /**
   * Another till was the hub when it was asked for, and may have printed it, whoever took the money: the cloud hands on what it
   * didn't hear that one take. A change that lies ahead was noted by a clock that was wrong.
   */
  const isFromHubBefore = ({ jobAt }: HubEntry): boolean =>
    formerHubs(db, locationId).some(
      ({ terminalId: hub, at, houseAt = at }) =>
        hub !== terminalId && jobAt < houseAt && Date.parse(houseAt) <= core.now().getTime(),
    );

  return {
    isFromHubBefore,

    /** "over": only the cloud can tell now. */
    await(entry: HubEntry): 'none' | 'waits' | 'over' {
      if (!mayBePrintedElsewhere(core, entry)) return 'none';
      const recordedAt = Date.parse(ledgerEntry(db, entry.id)?.createdAt ?? '');
      const now = tillNow(db);
      if (!isWithin(REPORT_DELAY_MS, recordedAt, now)) return 'over';
      offerAgain(entry, recordedAt + REPORT_DELAY_MS - now);
      return 'waits';
    },

    /** The cloud knows of no printer, and that may be old news. */
    mayStillCome(entry: HubEntry): boolean {
      const recordedAt = Date.parse(ledgerEntry(db, entry.id)?.createdAt ?? '');
      return mayBePrintedElsewhere(core, entry) && isWithin(LATEST_REPORT_MS, recordedAt, tillNow(db));
    },

    /** The cloud said nothing: a guest waits for the receipt, or has it. */
    askAgain(entry: HubEntry): void {
      if (isFromHubBefore(entry) || mayBePrintedElsewhere(core, entry)) offerAgain(entry);
    },
  };
}

/**
 * The cloud has a payment of this device. One whose place another has taken, as the hub or as the till, leaves the receipt to
 * that one and asks for it, so that nobody waits for a report. `variables` are those of the command that brought the payment.
 */
export function askForReceiptLeftToHub(db: LocalDb, variables: string): void {
  const { id, locationId, terminalId, emissionType, deliveryNote } = parseJsonRecord<RecordPaymentInput>(variables);
  if (!id || !locationId || emissionType !== 'receipt' || deliveryNote || ledgerEntry(db, id)) return;
  const payer = terminalId ?? readSelectedTerminalId(db);
  const isReplaced = payer !== readSelectedTerminalId(db) || readTerminalClaimLost(db);
  if (isReplaced || formerHub(db, locationId, payer)) {
    enqueueUrgentReceiptRequest(db, id, locationId, tillInstant(db));
  }
}
