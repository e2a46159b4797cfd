export type DigitalCopyResult =
  | { kind: 'link'; url: string }
  | { kind: 'file'; contentType: 'application/pdf' | 'image/png'; base64: string }
  /** The printer hasn't handed the document to the e-receipt service yet. */
  | { kind: 'to_send' }
  | { kind: 'not_ready'; detail?: string }
  /** It will never come. */
  | { kind: 'failed'; reason: string };

export const failed = (reason: string): DigitalCopyResult => ({ kind: 'failed', reason });

/** How many of the day's last documents a printer is asked about. */
export const ERECEIPT_OUTCOMES_LIMIT = 10;

export interface EreceiptOutcomes {
  readAt: string;
  /** The closure that the day will end with. */
  zRepNumber: number;
  /** DDMMYYYY, by the printer's clock. */
  fiscalDate: string;
  /** Newest first. */
  documents: { fiscalNumber: number; result: 'sent' | 'to_send' | 'rejected' | 'not_found'; code: string | null }[];
}
