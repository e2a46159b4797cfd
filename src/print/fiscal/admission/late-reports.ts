import { parseJsonRecord } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import type { RecordPaymentInput } from '../../../domain/payments/checkout/record-payment-input';
import { paymentTerminalIdOf } from '../../../domain/payments/receipt-job/read-payload';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import { formerHub } from '../../../store/settings/former-hubs';
import { readSelectedTerminalId } from '../../../store/settings/session-choice';
import { tillInstant, tillNow } from '../../../store/till-time';
import { ledgerEntry } from '../../ledger/ledger-reads';
import type { HubEntry } from '../../stack/hub-entry';
import type { StackCore } from '../../stack/stack-core';
import { enqueueUrgentReceiptRequest } from '../delivery-reports';
import { isWithin } from '../is-within';

// A hub that loses its line goes on selling and printing, also while another till takes its place. When it comes back, the
// cloud hands the new hub receipts that are on paper already. The old one reports each right behind its payment, and asks
// for each that it no longer prints itself: their payments may reach the cloud in any order.

/** How long such a report takes on a good line. */
const REPORT_DELAY_MS = 30_000;
/** On a bad one the cloud has the payment long before. The guest left with the receipt, or the old hub would ask for it. */
const LATEST_REPORT_MS = 120_000;

/** A receipt that another till, which took the money, may have printed as the hub. */
function mayBePrintedByFormerHub(
  { db, locationId, terminalId }: Pick<StackCore, 'db' | 'locationId' | 'terminalId'>,
  { id, kind, payload }: HubEntry,
): boolean {
  const payer = paymentTerminalIdOf(payload);
  if (kind !== 'receipt' || payer === terminalId || !formerHub(db, locationId, payer)) return false;
  return !ledgerEntry(db, id)?.urgentAt;
}

export type LateReports = ReturnType<typeof createLateReports>;

export function createLateReports(core: StackCore) {
  const { db, sleep, isStopped, enqueue } = core;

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
      log.warn('stampa fiscale: documento dell’hub di prima non riofferto', entry.id, messageOf(error)),
    );
  }

  return {
    /** "over": only the cloud can tell now. */
    await(entry: HubEntry): 'none' | 'waits' | 'over' {
      if (!mayBePrintedByFormerHub(core, entry)) return 'none';
      const recordedAt = Date.parse(ledgerEntry(db, entry.id)?.createdAt ?? '');
      const now = tillNow(db);
      if (!isWithin(REPORT_DELAY_MS, recordedAt, now)) return 'over';
      offerAgain(entry, recordedAt + REPORT_DELAY_MS - now);
      return 'waits';
    },

    /** The cloud knows of no printer, and that may be old news. */
    mayStillCome(entry: HubEntry): boolean {
      const recordedAt = Date.parse(ledgerEntry(db, entry.id)?.createdAt ?? '');
      return mayBePrintedByFormerHub(core, entry) && isWithin(LATEST_REPORT_MS, recordedAt, tillNow(db));
    },

    /** The cloud said nothing: a guest waits for the receipt, or has it. */
    askAgain(entry: HubEntry): void {
      if (mayBePrintedByFormerHub(core, entry)) offerAgain(entry);
    },
  };
}

/**
 * The cloud has a payment of this till. One that was the hub and leaves the receipt to another now asks for it, so that the
 * hub doesn't wait for a report. `variables` are those of the command that brought the payment.
 */
export function askForReceiptLeftToHub(db: LocalDb, variables: string): void {
  const { id, locationId, emissionType, deliveryNote } = parseJsonRecord<RecordPaymentInput>(variables);
  if (!id || !locationId || emissionType !== 'receipt' || deliveryNote || ledgerEntry(db, id)) return;
  if (formerHub(db, locationId, readSelectedTerminalId(db))) {
    enqueueUrgentReceiptRequest(db, id, locationId, tillInstant(db));
  }
}
