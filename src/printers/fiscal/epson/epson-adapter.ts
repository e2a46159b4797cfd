import { log } from '../../../store/log';
import { messageOf } from '../../../domain/message-of';
import { nowIso } from '../documents/fiscal-result';
import type { FiscalResult } from '../documents/fiscal-result';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import type { FiscalAdapter } from '../fiscal-adapter';
import type { FiscalPrinterConfig } from '../printer-config';
import { closedDayRefusal } from '../readings/config-results';
import type { ConfigResult } from '../readings/configuration';
import { healthOf } from '../readings/printer-health';
import type { PrinterHealth } from '../readings/printer-health';
import { RtUnreachableError } from '../rt-unreachable-error';
import { isAccepted, isConclusive, readAnswer, responseDataOf } from './answer';
import { directIo, OPEN_DRAWER, QUERY_PRINTER_STATUS, receiptCommand, reportCommand, voidCommand } from './commands';
import { EpsonLine, INCOMPLETE_ANSWER, SHORT_BUDGET_MS } from './epson-line';

export class EpsonAdapter implements FiscalAdapter {
  private line: EpsonLine | null = null;
  private documentSent = false;

  async connect(config: FiscalPrinterConfig): Promise<void> {
    const line = new EpsonLine(config);
    this.line = null;
    this.documentSent = false;
    try {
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
    return this.print(reportCommand('printZReport'));
  }

  async queryHealth(): Promise<PrinterHealth> {
    const printer = await this.readStatus('stampante', '1074', 17);
    const rt = await this.readStatus('RT', '1138', 45);
    const paper = printer.length >= 17 ? printer[12] : undefined;
    return healthOf({
      outOfService: rt[44] === '1' && rt[38] !== '1',
      noPaper: paper === '3',
      needsZClosure: rt[8] === '1',
      paperLow: paper === '2',
    });
  }

  async afterClosedDay(write: () => Promise<ConfigResult>): Promise<ConfigResult> {
    return (await closedDayRefusal(() => this.connected().isDayOpen())) ?? (await write());
  }

  private connected(): EpsonLine {
    if (!this.line) throw new Error('Stampante non connessa');
    return this.line;
  }

  private async print(command: string): Promise<FiscalResult> {
    const line = this.connected();
    this.documentSent = true;
    const answer = await line.post(command);
    // Read as a refusal it would be printed again, and the first one may well be on paper.
    if (!isConclusive(answer)) throw new RtUnreachableError(INCOMPLETE_ANSWER);
    return { ...readAnswer(answer), at: nowIso() };
  }

  /** Once a document is out, a status that doesn't say how the printer is must not pass for a good one. */
  private async readStatus(subject: string, code: string, length: number): Promise<string> {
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
      if (!isAccepted(answer)) log.info('[epson] cassetto non aperto', answer);
    } catch (error) {
      log.info('[epson] cassetto non aperto', messageOf(error));
    }
  }
}
