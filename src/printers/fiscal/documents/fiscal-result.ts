/** How the printer answered a document. */
export interface FiscalResult {
  success: boolean;
  /** The refusal in words, with "(status: <n>)" in it when the printer gave a number. */
  error?: string;
  /** Set when the document certainly isn't on paper, and nobody has said no to it. */
  neverSent?: boolean;
  /** Whether it was the lottery code that the printer refused; absent where that can't be told. */
  lotteryRefused?: boolean;
  /** The printer's own code, where the make has one. */
  status?: string;
  fiscalNumber?: string;
  zRepNumber?: string;
  /** DDMMYYYY. */
  fiscalDate?: string;
  printerSerialNumber?: string;
  amountCents?: number;
  /** When the answer came. */
  at: string;
  /** How switching the printer to digital for this document went, on makes that are switched for each document. */
  ereceipt?: { applied: boolean; detail?: string; reason?: 'no_license' };
}
