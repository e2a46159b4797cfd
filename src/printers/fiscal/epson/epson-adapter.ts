/*
 * Drives one Epson printer: builds a command for what is wanted, sends it over an EpsonLine and
 * hands the answer to a reader that turns it into a result. Documents share one path, print, which
 * also notes that something has been sent and thereby makes later health questions stricter. Most
 * work needs connect first and throws without a line; collectDigitalCopy makes its own line, and
 * verifySettings answers "unread" instead. Settings are changed through shared steps that get the
 * Epson-specific write from here.
 */
import { log } from '../../../platform/log';
import { messageOf } from '../../../domain/message-of';
import { houseInstant } from '../../../store/server-clock';
import type { FiscalResult } from '../documents/fiscal-result';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { REAL_TIME, Z_LIMIT_MS, type DriverTime } from '../driver-time';
import type { FiscalAdapter } from '../fiscal-adapter';
import type { FiscalPrinterConfig } from '../printer-config';
import { applyChange } from '../readings/apply-change';
import { closedDayRefusal, NOT_CONNECTED } from '../readings/config-results';
import type { ConfigResult, RtConfigChange, SettingsVerdict } from '../readings/configuration';
import type { DigitalCopyResult, EreceiptOutcomes } from '../readings/digital-receipts';
import { healthOf, type PrinterHealth } from '../readings/printer-health';
import type { RtCounters, RtInfo, RtSettings, ZReportSummary } from '../readings/records';
import { isAccepted, readAnswer, responseDataOf } from './answer';
import { directIo, OPEN_DRAWER, QUERY_PRINTER_STATUS, receiptCommand, reportCommand, voidCommand } from './commands';
import { EpsonLine, SHORT_BUDGET_MS } from './epson-line';
import { shortDate } from './readings/columns';
import { readCounters } from './readings/counters';
import { readDocumentLink, readEreceiptOutcomes } from './readings/digital-receipts';
import { readInfo } from './readings/info';
import { readSettings } from './readings/settings';
import { SWITCHES } from './readings/switches';
import { parseZReportJson } from './readings/z-report';
import { epsonRefusalOf } from './setup/refusals';
import { restartPrinter } from './setup/restart';
import { verifySettings } from './setup/verify-settings';
import { ON_CLOSED_DAY, writeChange } from './setup/writes';

export class EpsonAdapter implements FiscalAdapter {
  /**
   * Null until connect has had an answer, and again after disconnect.
   */
  private line: EpsonLine | null = null;
  /**
   * Decides in readStatus whether a short answer is tolerated. Set by print, cleared by connect.
   */
  private documentSent = false;
  private readonly time: DriverTime;

  constructor(time: DriverTime = REAL_TIME) {
    this.time = time;
  }

  async connect(config: FiscalPrinterConfig): Promise<void> {
    const line = new EpsonLine(config);
    // The old line goes before the new one is tried, so a failed connect leaves the adapter
    // unconnected and not on the former configuration.
    this.line = null;
    this.documentSent = false;
    try {
      // Whatever comes back will do: the content isn't looked at, just whether post throws.
      await line.post(QUERY_PRINTER_STATUS, SHORT_BUDGET_MS);
    } catch (error) {
      throw new Error(`Stampante non raggiungibile (${config.ip}): ${messageOf(error)}`);
    }
    this.line = line;
  }

  async disconnect(): Promise<void> {
    this.line = null;
  }

  async printReceipt(receipt: ReceiptDocument): Promise<FiscalResult> {
    const result = await this.print(receiptCommand(receipt));
    // The drawer waits for a successful receipt, so a refused one leaves it shut. The amount
    // returned is the one on the receipt handed in, not one the printer reports, and it is there
    // after a refusal too.
    if (result.success && receipt.payment.kind === 'cash' && this.connected().config.autoOpenDrawer) {
      await this.openDrawer();
    }
    return { ...result, amountCents: receipt.payment.amountCents };
  }

  printVoid(receipt: VoidRef): Promise<FiscalResult> {
    return this.print(voidCommand(receipt));
  }

  printXReport(): Promise<FiscalResult> {
    return this.print(reportCommand('printXReport'));
  }

  printZReport(): Promise<FiscalResult> {
    return this.print(reportCommand('printZReport'), Z_LIMIT_MS);
  }

  async queryHealth(): Promise<PrinterHealth> {
    const printer = await this.readStatus('stampante', '1074', 17);
    const rt = await this.readStatus('RT', '1138', 45);
    // Column 12 would exist in 13 characters, but the paper is believed only in an answer of at
    // least 17. A shorter one, possible before a document, counts as neither low nor out. Missing
    // RT columns likewise compare as false, so 0000000010 yields a needed closure and nothing
    // else.
    const paper = printer.length >= 17 ? printer[12] : undefined;
    return healthOf({
      outOfService: rt[44] === '1' && rt[38] !== '1',
      noPaper: paper === '3',
      needsZClosure: rt[8] === '1',
      paperLow: paper === '2',
    });
  }

  async readCounters(): Promise<RtCounters> {
    return readCounters(this.connected());
  }

  async readInfo(): Promise<RtInfo> {
    return readInfo(this.connected(), this.time.now);
  }

  async readSettings(): Promise<RtSettings> {
    return readSettings(this.connected(), this.time.now);
  }

  async readZReport(): Promise<ZReportSummary | null> {
    const text = await this.connected().getZReport();
    // No stored report is a normal null; a report that can't be parsed throws, so the two stay
    // apart.
    if (text === null) return null;
    const report = parseZReportJson(text);
    if (!report) throw new Error('zrep.json: contenuto non leggibile');
    return report;
  }

  async readZReportSaving(): Promise<boolean | null> {
    const { code, ask, parse } = SWITCHES.receiptJson;
    const data = await this.connected().askDirectIo(code, ask);
    return data === null ? null : parse(data);
  }

  async readEreceiptOutcomes(): Promise<EreceiptOutcomes> {
    return readEreceiptOutcomes(this.connected(), this.time.now);
  }

  async collectDigitalCopy(receipt: VoidRef, config: FiscalPrinterConfig): Promise<DigitalCopyResult> {
    // No status question goes out first, unlike in connect, and the new line stays in place for
    // later calls. The date loses its century on the way: 05032026 becomes 050326.
    this.line = new EpsonLine(config);
    const { zRepNumber: zNumber, fiscalNumber: documentNumber, fiscalDate } = receipt;
    return readDocumentLink(this.line, { zNumber, documentNumber, date: shortDate(fiscalDate) });
  }

  async readDocumentLink(zNumber: number, documentNumber: number, date: string): Promise<DigitalCopyResult> {
    return readDocumentLink(this.connected(), { zNumber, documentNumber, date });
  }

  async configure(change: RtConfigChange): Promise<ConfigResult> {
    // The line is looked up when the write runs, not when it is handed over.
    const write = async () => writeChange(this.connected(), change);
    return applyChange(this, change, { refusalOf: epsonRefusalOf, onClosedDay: ON_CLOSED_DAY, write });
  }

  async afterClosedDay(write: () => Promise<ConfigResult>): Promise<ConfigResult> {
    // A refusal is returned as it is and the write isn't called; it runs just when
    // closedDayRefusal has nothing to object.
    return (await closedDayRefusal(async () => this.connected().isDayOpen())) ?? (await write());
  }

  async verifySettings(): Promise<SettingsVerdict> {
    if (!this.line) return { status: 'unread', detail: NOT_CONNECTED };
    return verifySettings(this.line, () => this.configure({ kind: 'ereceipt', enabled: true }));
  }

  async restart(): Promise<void> {
    // Kept in a local because connect sets the field to null; its configuration is still needed
    // for the way back.
    const line = this.connected();
    await restartPrinter(line, () => this.connect(line.config), this.time);
  }

  private connected(): EpsonLine {
    if (!this.line) throw new Error(NOT_CONNECTED);
    return this.line;
  }

  private async print(command: string, budgetMs?: number): Promise<FiscalResult> {
    const line = this.connected();
    // Set before the command goes out, so that a document whose answer gets lost counts as well.
    // Without a line the call has already thrown and the flag stays as it was.
    this.documentSent = true;
    return { ...readAnswer(await line.postForVerdict(command, budgetMs)), at: houseInstant() };
  }

  /** Once a document is out, a status that doesn't say how the printer is must not pass for a good one. */
  private async readStatus(subject: string, code: string, length: number): Promise<string> {
    // An answer without responseData is treated as an empty text, which fails the length check
    // once a document is out.
    const data = responseDataOf(await this.connected().post(directIo(code, '01'), SHORT_BUDGET_MS)) ?? '';
    if (this.documentSent && data.length < length) {
      throw new Error(`stato ${subject} (${code}) senza il campo di stato: «${data}»`);
    }
    return data;
  }

  /** Whatever becomes of the drawer, the receipt is out. */
  private async openDrawer(): Promise<void> {
    try {
      const answer = await this.connected().post(OPEN_DRAWER, SHORT_BUDGET_MS);
      // A refusal and a failed connection both end in the log, so printReceipt still returns the
      // receipt's own result.
      if (!isAccepted(answer)) log.info('[epson] cassetto non aperto', answer);
    } catch (error) {
      log.info('[epson] cassetto non aperto', messageOf(error));
    }
  }
}
