import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogPrinter } from '../../store/catalogue/records';
import { DiskError } from '../../store/db/disk-error';
import { atEachStatement } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { createPaperRt } from '../closure/closure-fixtures';
import { AT, receiptPaidHere, reportsOf, setPrinters, TILL } from '../fiscal/fiscal-fixtures';
import { startPrinterProbes } from '../fiscal/probes/start-printer-probes';
import { ledgerEntry } from '../ledger/ledger-reads';
import { createPrintStack } from './print-stack';

const TICKET = {
  dedupKey: 'sheet',
  orderId: 'order',
  firedAt: AT,
  items: [
    {
      name: 'Pizza',
      quantity: 1,
      note: null,
      primaryDepartmentIds: ['oven'],
      secondaryDepartmentIds: [],
      modifiers: [],
    },
  ],
};

/** A full disk takes nothing for a moment: whoever was about to record something does it again. */
function untilStored(gesture: () => unknown): void {
  try {
    gesture();
  } catch (error) {
    if (!(error instanceof DiskError)) throw error;
    untilStored(gesture);
  }
}

it('prints every receipt and every dish once, whichever statement fails', async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  vi.useFakeTimers({ now: new Date(AT) });
  // Once is mended by the database itself.
  await atEachStatement(2, async (disk) => {
    vi.setSystemTime(new Date(AT));
    const db = openTillDb(':memory:', undefined, disk.open);
    setPrinters(db, [{ id: 'rt', terminalId: TILL.terminalId }]);
    const oven = { id: 'oven', payload: { id: 'oven', name: 'Forno', lineWidth: 48 } as CatalogPrinter };
    const route = { terminalId: TILL.terminalId, printerId: 'oven', departmentId: 'oven', copies: 1 };
    replaceCatalog(db, 'printer', TILL.locationId, [oven], AT);
    replaceCatalog(db, 'terminalPrinterDepartment', TILL.locationId, [{ id: 'oven', payload: route }], AT);
    replaceCatalog(
      db,
      'department',
      TILL.locationId,
      [{ id: 'oven', payload: { id: 'oven', name: 'Forno' } as never }],
      AT,
    );
    writeSetting(db, SETTING_KEYS.routingSyncedAt, AT);
    const rt = createPaperRt();
    const sheets: unknown[] = [];
    return async () => {
      const stack = createPrintStack(db, TILL.locationId, TILL.terminalId, {
        createAdapter: rt.adapter,
        async send(_printer, sheet) {
          sheets.push(sheet);
          return { ok: true };
        },
      });
      const stopProbes = startPrinterProbes(stack);
      untilStored(() => db.transaction(() => stack.emitReceipt(receiptPaidHere(db, 'dinner'))));
      untilStored(() => db.transaction(() => stack.printTicket(TICKET)));
      await vi.advanceTimersByTimeAsync(60_000);
      void stack.receipts.reconcile();
      await vi.advanceTimersByTimeAsync(60_000);
      stopProbes();
      stack.stop();
      disk.refuses = () => false;
      expect([rt.documents.length, sheets.length]).toEqual([1, 1]);
      expect(['dinner', 'sheet'].map((id) => ledgerEntry(db, id)?.status)).toEqual(['completed', 'completed']);
      expect(reportsOf(db, 'dinner')).toEqual(['recordReceiptSentToPrinter', 'recordPrintedReceipt']);
    };
  });
  vi.useRealTimers();
});
