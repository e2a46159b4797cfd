import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalResult } from '../documents/fiscal-result';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { REAL_TIME, Z_LIMIT_MS, type DriverTime } from '../driver-time';
import { isAccepted } from '../epson/answer';
import type { FiscalAdapter } from '../fiscal-adapter';
import type { FiscalPrinterConfig } from '../printer-config';
import { applyChange } from '../readings/apply-change';
import { closedDayRefusal, NOT_CONNECTED } from '../readings/config-results';
import type { ConfigResult, RtConfigChange } from '../readings/configuration';
import type { DigitalCopyResult } from '../readings/digital-receipts';
import type { PrinterHealth } from '../readings/printer-health';
import type { RtInfo, RtSettings } from '../readings/records';
import { dailyTotalsOf, rawTextOf, readAnswer, serialNumberOf } from './answer';
import { DIGITAL_OFF, GET_DAILY_TOTALS, GET_INFO, QUERY_STATUS } from './commands';
import { settingRefusal, writeSetting } from './configure';
import { CustomLine, READ_BUDGET_MS } from './custom-line';
import { collectDigitalCopy } from './digital-copy';
import { armDigital, type DigitalOutcome } from './digital-switch';
import { receiptBody, reportBody, voidBody } from './documents';
import { healthFrom } from './health';
import { readInfo, readSettings } from './readings';
import { ON_CLOSED_DAY } from './settings-rules';

/** The printers of this make that stand on the network. */
export class CustomAdapter implements FiscalAdapter {
  private readonly time: DriverTime;
  private line: CustomLine | null = null;
  private serialNumber: string | undefined;
  /** What the printer last said of itself, and whether a document has gone out since. */
  private status = '';
  private info = '';
  private isStale = false;

  constructor(time: DriverTime = REAL_TIME) {
    this.time = time;
  }

  async connect(config: FiscalPrinterConfig): Promise<void> {
    await this.disconnect();
    const line = new CustomLine(config);
    try {
      this.status = await line.post(QUERY_STATUS, READ_BUDGET_MS);
    } catch (error) {
      throw new Error(`Stampante Custom non raggiungibile (${config.ip}): ${messageOf(error)}`);
    }
    this.line = line;
    try {
      this.info = await line.post(GET_INFO, READ_BUDGET_MS);
      this.serialNumber = serialNumberOf(this.info);
      if (!this.serialNumber) log.warn('[custom] getInfo non porta la matricola: un annullo non sarà possibile');
    } catch (error) {
      log.warn('[custom] getInfo fallita', messageOf(error));
    }
  }

  async disconnect(): Promise<void> {
    this.line = null;
    this.serialNumber = undefined;
    this.status = '';
    this.info = '';
    this.isStale = false;
  }

  async printReceipt(receipt: ReceiptDocument): Promise<FiscalResult> {
    return { ...(await this.printDocument(receiptBody(receipt))), amountCents: receipt.payment.amountCents };
  }

  printVoid(receipt: VoidRef): Promise<FiscalResult> {
    return this.printDocument(voidBody(receipt));
  }

  printXReport(): Promise<FiscalResult> {
    return this.send(reportBody('printXReport'));
  }

  printZReport(): Promise<FiscalResult> {
    return this.send(reportBody('printZReport'), Z_LIMIT_MS);
  }

  async queryHealth(): Promise<PrinterHealth> {
    if (this.isStale) await this.askAgain();
    return healthFrom(this.status, this.info);
  }

  async readInfo(): Promise<RtInfo> {
    return readInfo(this.connected(), this.time);
  }

  async readSettings(): Promise<RtSettings> {
    return readSettings(this.connected(), this.time);
  }

  async configure(change: RtConfigChange): Promise<ConfigResult> {
    return applyChange(this, change, {
      refusalOf: settingRefusal,
      onClosedDay: ON_CLOSED_DAY,
      write: () => writeSetting(this.connected(), change),
    });
  }

  async afterClosedDay(write: () => Promise<ConfigResult>): Promise<ConfigResult> {
    const readDayOpen = async () =>
      dailyTotalsOf(await this.connected().post(GET_DAILY_TOTALS, READ_BUDGET_MS))?.dayOpen ?? null;
    return (await closedDayRefusal(readDayOpen)) ?? (await write());
  }

  async collectDigitalCopy(receipt: VoidRef, config: FiscalPrinterConfig): Promise<DigitalCopyResult> {
    return collectDigitalCopy(new CustomLine(config), receipt);
  }

  private connected(): CustomLine {
    if (!this.line) throw new Error(NOT_CONNECTED);
    return this.line;
  }

  private async printDocument(body: string): Promise<FiscalResult> {
    const line = this.connected();
    let ereceipt: DigitalOutcome | undefined;
    try {
      if (line.config.ereceiptEnabled) ereceipt = await armDigital(line, this.time);
    } catch (error) {
      const why = `scontrino digitale non impostato, il documento non è partito: ${messageOf(error)}`;
      return { success: false, neverSent: true, error: why, at: this.time.now().toISOString() };
    }
    const result = await this.send(body);
    if (!result.success && ereceipt?.applied) await backToPaper(line);
    return {
      ...result,
      printerSerialNumber: result.printerSerialNumber ?? this.serialNumber,
      ...(ereceipt && { ereceipt }),
    };
  }

  private async send(body: string, timeoutMs?: number): Promise<FiscalResult> {
    const line = this.connected();
    this.isStale = true;
    return { ...readAnswer(await line.postForVerdict(body, timeoutMs)), at: this.time.now().toISOString() };
  }

  private async askAgain(): Promise<void> {
    const line = this.connected();
    const status = await line.post(QUERY_STATUS, READ_BUDGET_MS);
    // Once a document is out, a status that doesn't say how the printer is must not pass for a good one.
    if (rawTextOf(status, 'printerStatus') === undefined) {
      throw new Error('stato della RT senza printerStatus dopo il documento');
    }
    this.status = status;
    this.isStale = false;
    try {
      this.info = await line.post(GET_INFO, READ_BUDGET_MS);
    } catch (error) {
      log.warn('[custom] getInfo non riletta dopo il documento: valgono le informazioni del connect', messageOf(error));
    }
  }
}

/** Whatever comes of it, the document's answer stands. */
async function backToPaper(line: CustomLine): Promise<void> {
  try {
    const reply = await line.post(DIGITAL_OFF);
    if (!isAccepted(reply)) log.warn('[custom] dematerializedOff rifiutato dopo un documento rifiutato');
  } catch (error) {
    log.warn('[custom] dematerializedOff fallito', messageOf(error));
  }
}
