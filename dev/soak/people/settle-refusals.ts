import { isAboutBill } from '../../../src/issues/sync/payment-question';
import { voidAndReturn } from '../../../src/issues/sync/void-and-return';
import type { ReceiptOperations } from '../../../src/print/receipts/receipt-operations';
import { readCustomer } from '../../../src/store/customers/customers';
import type { LocalDb } from '../../../src/store/local-db';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { doUpdateCustomer } from '../../../src/sync/gestures/customers/save-customer';
import { resumeParked, retryFlagged } from '../../../src/sync/outbox/queue/command-moves';
import { flaggedCommands, readCommand, type FlaggedCommand } from '../../../src/sync/outbox/queue/outbox-queries';
import { discardFlaggedGesture } from '../../../src/sync/send/discards/discard-flagged';
import { keepPayment } from '../../../src/sync/send/questions/keep-payment';
import { HOUSE } from './menu';

interface Desk {
  db: LocalDb;
  engine: SyncEngine;
  /** Of the till's printers; a handheld has none. */
  receipts?: Pick<ReceiptOperations, 'voidReturned'>;
}

/** Somebody tries once more what the cloud wouldn't take, and gives up what it won't take then. Money is kept or given back. */
export function createRefusalDesk(note: (what: string, ...facts: unknown[]) => void) {
  const tried = new Set<string>();
  let isGenerous = false;

  function settleMoney({ db, receipts }: Desk, refused: FlaggedCommand): void {
    isGenerous = !isGenerous;
    if (isGenerous) note('gives back', refused.id, voidAndReturn(db, receipts ?? null, refused));
    else keepPayment(db, readCommand(db, refused.id)!, refused.rule);
  }

  return function settle(desk: Desk, look: (refused: FlaggedCommand) => void = () => {}): void {
    const { db, engine } = desk;
    for (const refused of flaggedCommands(db)) {
      const { id, kind, orderId, rule, lastError } = refused;
      note('is told', { kind, orderId, rule, lastError });
      look(refused);
      // The opening of an order may come back under another id.
      const deed = kind === 'createOrder' ? `${kind} ${orderId}` : id;
      if (rule === 'vat_number_invalid') correctCustomer(db, orderId);
      else if (kind === 'recordPayment' && isAboutBill(refused)) settleMoney(desk, refused);
      else if (tried.has(deed) && kind !== 'recordPayment') discardFlaggedGesture(db, refused);
      else retryFlagged(db, id);
      tried.add(deed);
    }
    resumeParked(db);
    engine.kick();
  };
}

const correctCustomer = (db: LocalDb, id: string) =>
  doUpdateCustomer(db, HOUSE, id, { ...readCustomer(db, HOUSE, id)!, vatNumber: null });
