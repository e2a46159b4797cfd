/*
 * Checks which reason handhelds get when a receipt waits and the fiscal printer can't be reached:
 * a changed certificate has to be named before a missing plug.
 */
import { expect, it } from 'vitest';
import { newFiscalTill, TILL } from '../../../print/fiscal/fiscal-fixtures';
import { readFiscalPrinters } from '../../../store/catalogue/readers/printers';
import { isKnownPrinter } from '../../../store/settings/printer-certificates';
import { standstillForHandhelds } from './standstill';

it('sends nobody to the plug of a printer that waits for somebody to say that it is ours', () => {
  const db = newFiscalTill([{ id: 'rt' }]);
  const till = {
    db,
    terminalId: TILL.terminalId,
    fiscalPrinters: readFiscalPrinters(db, TILL.locationId),
    queue: { snapshot: () => ({ fiscal: { waiting: 1, unreachable: true } }) },
    // Neither paused nor blocked, so the answer depends on the certificate alone.
    fiscalTrouble: () => null,
  } as unknown as Parameters<typeof standstillForHandhelds>[0];
  const told = () => standstillForHandhelds(till, null, Date.now())?.label;
  // Called for what it stores: the first certificate becomes the known one, and a different one
  // then awaits confirmation.
  isKnownPrinter(db, 'rt', 'old');
  expect(told()).toBe('Stampante fiscale non raggiungibile');
  isKnownPrinter(db, 'rt', 'new');
  expect(told()).toBe('Stampante fiscale da confermare');
});
