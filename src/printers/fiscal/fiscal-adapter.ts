import type { FiscalResult } from './documents/fiscal-result';
import type { ReceiptDocument } from './documents/receipt-document';
import type { VoidRef } from './documents/void-ref';
import type { FiscalPrinterConfig } from './printer-config';
import type { ConfigResult, RtConfigChange, SettingsVerdict } from './readings/configuration';
import type { DigitalCopyResult, EreceiptOutcomes } from './readings/digital-receipts';
import type { PrinterHealth } from './readings/printer-health';
import type { RtCounters, RtInfo, RtSettings, ZReportSummary } from './readings/records';

/**
 * A fiscal printer of any make. One driver object serves one conversation: connect, work, disconnect.
 *
 * What the printer refuses is a result; an error means that nobody knows how the document ended, unless it is an
 * `RtUnreachableError` that says `neverSent`. Only printing is common to all makes: before anything optional, ask for
 * the capability and for the operation.
 */
export interface FiscalAdapter {
  /** Fails when the printer doesn't answer; the driver is then as it was before. */
  connect(config: FiscalPrinterConfig): Promise<void>;
  disconnect(): Promise<void>;

  printReceipt(document: ReceiptDocument): Promise<FiscalResult>;
  printVoid(receipt: VoidRef): Promise<FiscalResult>;
  printXReport(): Promise<FiscalResult>;
  printZReport(): Promise<FiscalResult>;

  queryHealth?(isDayOverdue?: IsDayOverdue): Promise<PrinterHealth>;
  healthDetail?(): Promise<string | null>;
  /** Whether the printer issued something although it refused the document. */
  documentAfterRefusal?(): Promise<DocumentFate>;

  readInfo?(): Promise<RtInfo>;
  readSettings?(): Promise<RtSettings>;
  readCounters?(): Promise<RtCounters>;
  /** Null when the printer has stored none. */
  readZReport?(): Promise<ZReportSummary | null>;
  /** Null when the printer doesn't say. */
  readZReportSaving?(): Promise<boolean | null>;

  /** Never fails. */
  configure?(change: RtConfigChange): Promise<ConfigResult>;
  /** Runs the write only while the fiscal day is closed. */
  afterClosedDay?(write: () => Promise<ConfigResult>): Promise<ConfigResult>;
  verifySettings?(): Promise<SettingsVerdict>;
  /** Completes once the printer is back at work. */
  restart?(): Promise<void>;

  /** Needs no `connect` and never fails. */
  collectDigitalCopy?(receipt: VoidRef, config: FiscalPrinterConfig): Promise<DigitalCopyResult>;
  readEreceiptOutcomes?(): Promise<EreceiptOutcomes>;
  /** The date is DDMMYY. */
  readDocumentLink?(zNumber: number, documentNumber: number, date: string): Promise<DigitalCopyResult>;
}

/** Whether the till knows that the day with this Z number has been open for too long. Most printers know it themselves. */
export type IsDayOverdue = (zNumber: number) => boolean;

/** The printer's last document before the refused one was sent and after the refusal. */
export interface DocumentFate {
  fate: 'changed' | 'unchanged' | 'unknown';
  before: string | null;
  after: string | null;
}
