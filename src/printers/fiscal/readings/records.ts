/** What a fiscal printer says of itself. Null: this make doesn't say, or, when named in `unreadable`, it didn't answer. */
export interface RtInfo {
  readAt: string;
  serialNumber: string | null;
  firmware: string | null;
  /** YYYY-MM-DDTHH:MM:00, by the printer's clock. */
  rtDateTime: string | null;
  /** True from the first document after a Z closure. */
  dayOpen: boolean | null;
  lastZNumber: number | null;
  /** DDMMYYYY. */
  lastZDate: string | null;
  /** 0 when the day has none. */
  lastDocumentNumber: number | null;
  dailyTotalCents: number | null;
  dailyRefundCents: number | null;
  dailyVoidCents: number | null;
  dailyDocumentCount: number | null;
  grandTotalCents: number | null;
  /** Files waiting to go to the tax agency. */
  pendingAdeFiles: number | null;
  rejectedAdeFiles: number | null;
  /** YYYY-MM-DD, as is `periodicCheckDue`. */
  certificateExpiry: string | null;
  periodicCheckDue: string | null;
  /** Those that VAT rates are mapped to. */
  departments: { department: number; vatBasisPoints: number }[] | null;
  ereceipt: { enabled: boolean; pending: number | null; rejected: number | null } | null;
  unreadable: string[];
}

export interface RtSettings {
  readAt: string;
  rtDateTime: string | null;
  dayOpen: boolean | null;
  headerLines: string[] | null;
  vatRates: { index: number; vatBasisPoints: number }[] | null;
  departments: { department: number; description: string; vatIndex: number }[] | null;
  /** Absent: the printer refuses to say. Null: it couldn't be read. */
  switches: {
    ereceipt?: boolean | null;
    receiptJson?: boolean | null;
    paperSaving?: 0 | 1 | 2 | null;
    xBeforeZ?: boolean | null;
    /** `time` is HH:MM. */
    autoZ?: { enabled: boolean; time: string | null } | null;
    localPdfCopy?: boolean | null;
  };
  unreadable: string[];
}

export interface RtCounters {
  /** The number that the current day will be closed with. */
  zNumber: number;
  lastDoc: number;
  count: number;
  totalCents: number;
  /** Positive, as is `refundCents`. */
  voidCents: number;
  refundCents: number;
  closures: number;
  /** The printer takes no document before a Z closure. */
  needsClosure: boolean;
  rtDateTime: string;
  /** Another printer may stand in the place of the one before. */
  serialNumber: string | null;
}

/** A Z report as the printer has stored it. */
export interface ZReportSummary {
  zNumber: string;
  closedAt: string;
  serialNumber: string | null;
  grossCents: number;
  netCents: number;
  documentCount: number | null;
  departments: { department: number; grossCents: number; netCents: number; vatBasisPoints: number }[];
}
