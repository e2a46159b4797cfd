import type { FiscalQueue } from '../fiscal/queue/fiscal-queue';
import type { StackCore } from '../stack/stack-core';
import type { ReceiptActionResult } from './action-result';
import { createDiscard } from './discard-document';
import { createPrintAgain, type PrintAgain } from './print-again';
import { createReconciliation } from './reconcile-receipts';
import { createReroute } from './reroute-to-hub';
import { createVoidReturned } from './void-returned';

/** By the ids of the ledger. */
export interface ReceiptOperations extends PrintAgain {
  discard(id: string, reason: string | null): Promise<ReceiptActionResult>;
  reroute(ids: readonly string[]): Promise<ReceiptActionResult>;
  reconcile(): Promise<number>;
  voidReturned: ReturnType<typeof createVoidReturned>;
}

export const createReceiptOperations = (core: StackCore, withdraw: FiscalQueue['withdraw']): ReceiptOperations => ({
  ...createPrintAgain(core),
  discard: createDiscard(core, withdraw),
  reroute: createReroute(core, withdraw),
  reconcile: createReconciliation(core),
  voidReturned: createVoidReturned(core, withdraw),
});
