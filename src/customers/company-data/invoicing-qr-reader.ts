import { parseInvoicingQr, type InvoicingQrData } from '../../domain/fiscal-identity/invoicing-qr';

export const NOT_INVOICING_QR_MESSAGE =
  'Questo non è il QR dei dati di fatturazione: inquadra quello dell’app o del cassetto fiscale dell’Agenzia delle Entrate.';

export type InvoicingQrReading =
  | { kind: 'data'; data: InvoicingQrData }
  | { kind: 'not_invoicing_qr' }
  | { kind: 'ignored' };

const IGNORED = { kind: 'ignored' } as const;

/**
 * For one opening of the scanner. The camera tells of a code with every frame: the data are handed over once, and a
 * wrong code is complained about once for as long as it stays in front.
 */
export function createInvoicingQrReader(): { read(text: string): InvoicingQrReading } {
  let handedOver = false;
  let refused: string | null = null;
  return {
    read(text) {
      if (handedOver || text === refused) return IGNORED;
      const data = parseInvoicingQr(text);
      if (data === null) {
        refused = text;
        return { kind: 'not_invoicing_qr' };
      }
      handedOver = true;
      return { kind: 'data', data };
    },
  };
}
