import { counted } from '../../domain/counted';
import { messageOf } from '../../domain/message-of';
import { paymentTerminalIdOf } from '../../domain/payments/receipt-job/read-payload';
import { log } from '../../platform/log';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { isFiscalHubDevice, readLocationHub } from '../../store/catalogue/readers/tills';
import { readLocalPayment } from '../../store/payments/local-payment';
import { formerHubs } from '../../store/settings/former-hubs';
import { enqueueUrgentReceiptRequest } from '../fiscal/delivery-reports';
import { elsewhereText, jobLocationOf } from '../fiscal/job-location';
import type { FiscalQueue } from '../fiscal/queue/fiscal-queue';
import { isUploadableKind, type PrintLedgerEntry, type PrintLedgerStatus } from '../ledger/ledger-entry';
import { ledgerMarkHandingOver, ledgerMarkKept, ledgerMarkRerouted } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { toHubEntry } from '../stack/hub-entry';
import type { JobHold } from '../stack/job-holders';
import { noteLedger } from '../stack/note-ledger';
import { ReceiptServerRefusal, type ReceiptServer } from '../stack/print-stack-deps';
import type { StackCore } from '../stack/stack-core';
import { done, refused, type ReceiptActionResult } from './action-result';
import { SERVER_SILENT_TEXT } from './receipt-server';

const MOVABLE: readonly PrintLedgerStatus[] = ['queued', 'failed', 'rerouted'];

/** What became of the receipts that the hub hasn't taken. "kept": nothing. "unknown": it may have them all the same. */
type Handover = { moved: readonly string[]; others: 'kept' | 'unknown'; error: string | null };

interface Taken {
  document: PrintLedgerEntry;
  hold: JobHold;
}

const UNTIL_PRINTED_TEXT = 'resta in vista qui finché non risulta uscito';

/** Leaves receipts of this till to the location's fiscal hub. */
export function createReroute(core: StackCore, withdraw: FiscalQueue['withdraw']) {
  const { db, locationId, terminalId, server, holders, enqueue, now, kick } = core;

  /** Null when it can't be moved. */
  function take(document: PrintLedgerEntry): Taken | 'printing' | null {
    const { id, kind, status } = document;
    const holder = holders.holderOf(id);
    if (status === 'printing') return 'printing';
    if (kind !== 'receipt' || !MOVABLE.includes(status) || holder === 'operator') return null;
    if (!withdraw(id) && holder === 'lane') return 'printing';
    return { document, hold: holders.take(id, 'operator') };
  }

  const ownerOf = ({ payload }: PrintLedgerEntry) => jobLocationOf(payload) ?? locationId;
  /** The till that this device was when it got the receipt: the cloud knows it by that one. */
  function tillAt({ subjectId, payload, createdAt }: PrintLedgerEntry, owner: string): string {
    const payer = paymentTerminalIdOf(payload);
    if (payer === null) return terminalId;
    const isOfPayer =
      owner !== locationId ||
      readLocalPayment(db, subjectId) !== null ||
      readFiscalPrinters(db, owner).some((printer) => printer.terminalId === payer);
    if (isOfPayer) return payer;
    // Another till's receipt came here from the cloud, because this device was the hub then.
    const hubsSince = formerHubs(db, owner).filter(({ at }) => at > createdAt);
    const hub = hubsSince.find((former) => former.terminalId === terminalId) ?? hubsSince[0];
    return hub?.terminalId ?? readLocationHub(db, owner)?.fiscalHubTerminalId ?? terminalId;
  }

  /** That till is the hub, and another device's now, or nobody's. */
  const isLeftToSuccessor = (document: PrintLedgerEntry, owner: string) =>
    readLocationHub(db, owner)?.fiscalHubTerminalId === tillAt(document, owner);

  async function handOver(cloud: ReceiptServer, taken: readonly PrintLedgerEntry[]): Promise<Handover> {
    const owner = ownerOf(taken[0]!);
    const paymentIds = [...new Set(taken.map(({ subjectId }) => subjectId))];
    const failed = (others: Handover['others'], error: unknown) => ({ moved: [], others, error: messageOf(error) });
    try {
      // Mostly the line is simply down. It is better to learn that from a question that leaves nothing in doubt.
      await cloud.receiptStates(owner, paymentIds);
      db.transaction(() => {
        for (const { id } of taken) ledgerMarkHandingOver(db, id);
      });
    } catch (error) {
      return failed('kept', error);
    }
    try {
      const moved = await cloud.rerouteToHub({ locationId: owner, terminalId: tillAt(taken[0]!, owner), paymentIds });
      return { moved, others: 'kept', error: null };
    } catch (error) {
      return failed(error instanceof ReceiptServerRefusal ? 'kept' : 'unknown', error);
    }
  }

  /** Unasked, it would first wait a while for this device to say that the receipt is out already. */
  const askSuccessor = (document: PrintLedgerEntry) =>
    noteLedger('askSuccessor', () => {
      enqueueUrgentReceiptRequest(db, document.subjectId, ownerOf(document), now().toISOString());
      kick();
    });

  /** It goes on waiting for this till's own printer, or for somebody to decide. */
  function keep(document: PrintLedgerEntry): void {
    const { id } = document;
    if (document.status !== 'rerouted') noteLedger('markKept', () => ledgerMarkKept(db, document));
    const now = ledgerEntry(db, id);
    if (now?.status !== 'queued' || holders.isOnItsWay(id)) return;
    enqueue(toHubEntry(now)).catch((error) =>
      log.error('stampa sulla RT dell’hub: documento non rimesso in coda', id, messageOf(error)),
    );
  }

  return async (ids: readonly string[]): Promise<ReceiptActionResult> => {
    const documents = [...new Set(ids)].flatMap((id) => ledgerEntry(db, id) ?? []);
    const [first] = documents;
    const owner = first ? ownerOf(first) : locationId;
    const isHubHere = owner === locationId && isFiscalHubDevice(db, locationId, terminalId);
    if (isHubHere) return refused('questa cassa è l’hub fiscale: stampa da qui');
    if (owner !== locationId && isLeftToSuccessor(first!, owner)) return refused(elsewhereText(db, first!));
    if (!server) return refused(SERVER_SILENT_TEXT);

    const isOfFirst = (document: PrintLedgerEntry) =>
      ownerOf(document) === owner && tillAt(document, owner) === tillAt(first!, owner);
    const attempts = documents
      .filter(({ kind }) => isUploadableKind(kind))
      .map((document) => (isOfFirst(document) ? take(document) : null));
    const held = attempts.filter((attempt) => attempt !== null && attempt !== 'printing');
    const taken = held.map(({ document }) => document);
    if (taken.length === 0) {
      const isPrinting = attempts.includes('printing');
      return refused(isPrinting ? 'il documento è sulla RT in questo momento' : 'nessun documento da passare all’hub');
    }

    const { moved, others, error } = await handOver(server, taken);
    // For the cloud it was the hub's before, and whether that prints it nobody has said.
    const staysInView = isLeftToSuccessor(taken[0]!, owner);
    const isMoved = ({ id, subjectId }: PrintLedgerEntry) =>
      moved.includes(subjectId) &&
      (staysInView || noteLedger('markRerouted', () => ledgerMarkRerouted(db, id)) === true);
    const left = taken.filter((document) => !isMoved(document));
    if (staysInView) taken.filter((document) => !left.includes(document)).forEach(askSuccessor);
    for (const { hold } of held) holders.release(hold);
    if (others === 'kept') left.forEach(keep);
    if (error !== null) return refused(error);

    const movedCount = taken.length - left.length;
    const leftCount = attempts.length - movedCount;
    const movedText = counted(movedCount, 'documento passato all’hub', 'documenti passati all’hub');
    const text = staysInView && movedCount > 0 ? `${movedText}: ${UNTIL_PRINTED_TEXT}` : movedText;
    if (leftCount === 0) return done(text);
    return refused(`${text}, ${counted(leftCount, 'non spostato', 'non spostati')}`);
  };
}
