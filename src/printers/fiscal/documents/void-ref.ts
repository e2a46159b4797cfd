import type { OriginalReceipt } from '../../../domain/payments/receipt-job/payload';
import { toFiscalDateDigits } from './fiscal-date';

/** The document that a void cancels, as fiscal printers want it named. */
export interface VoidRef {
  /** Four digits, as is `zRepNumber`. */
  fiscalNumber: string;
  /** The closure of the day on which the document was issued. */
  zRepNumber: string;
  /** DDMMYYYY. */
  fiscalDate: string;
  printerSerialNumber: string;
  /** The one that the voided receipt carried; some makes print it again. */
  lotteryCode?: string;
}

type StoredNumbers = { [Name in keyof OriginalReceipt]: string | null };

/** Null when the stored numbers don't name a document: the printer would void another or none. */
export function voidRefOf(stored: StoredNumbers): VoidRef | null {
  const fiscalNumber = fourDigits(stored.fiscalNumber);
  const zRepNumber = fourDigits(stored.zRepNumber);
  const fiscalDate = toFiscalDateDigits(stored.fiscalDate);
  const printerSerialNumber = stored.printerSerial?.trim();
  if (!fiscalNumber || !zRepNumber || !fiscalDate || !printerSerialNumber || /\s/.test(printerSerialNumber))
    return null;
  return { fiscalNumber, zRepNumber, fiscalDate, printerSerialNumber };
}

const fourDigits = (stored: string | null) => /^\d{1,4}$/.exec(stored?.trim() ?? '')?.[0].padStart(4, '0');
