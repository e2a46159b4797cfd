/*
 * Connects the till to a Ditron printer and keeps the conversation that its other calls share.
 * Printing, reading and configuring go over the line of that conversation, so connect has to come
 * first; collectDigitalCopy opens a line of its own instead. The conversation also carries the
 * last status and document references, which queryHealth refreshes when they are stale and then
 * judges. Its explanation stays in the adapter for healthDetail to return.
 */
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { LocalDb } from '../../../store/local-db';
import type { FiscalResult } from '../documents/fiscal-result';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { REAL_TIME, type DriverTime } from '../driver-time';
import type { DocumentFate, FiscalAdapter, IsDayOverdue } from '../fiscal-adapter';
import type { FiscalPrinterConfig } from '../printer-config';
import { applyChange } from '../readings/apply-change';
import { closedDayRefusal, NOT_CONNECTED } from '../readings/config-results';
import type { ConfigResult, RtConfigChange, SettingsVerdict } from '../readings/configuration';
import type { DigitalCopyResult } from '../readings/digital-receipts';
import type { PrinterHealth } from '../readings/printer-health';
import type { RtInfo, RtSettings } from '../readings/records';
import { ditronRefusalOf, ON_CLOSED_DAY, writeChange } from './changes';
import { openConversation, type Conversation } from './conversation';
import { printDocument, printXReport, printZReport } from './documents';
import { judgeHealth } from './health/judge-health';
import { logStatus } from './health/log-status';
import { collectDigitalCopy } from './readings/digital-copy';
import { readInfo } from './readings/info';
import { readSettings } from './readings/settings';
import { verifySettings } from './readings/verify-settings';
import { memoryOf } from './rt-memory';
import { dayOpenIn, documentReferenceIn } from './wire/answers';
import { receiptBatch, voidBatch } from './wire/batches';
import { INFO } from './wire/info-commands';
import { WecError, WecLine } from './wire/wec-line';

export class DitronAdapter implements FiscalAdapter {
  /**
   * Null before connect, after disconnect and after a connect that failed.
   */
  private conversation: Conversation | null = null;
  private detail: string | null = null;
  private readonly db: LocalDb;
  private readonly time: DriverTime;

  constructor(db: LocalDb, time: DriverTime = REAL_TIME) {
    this.db = db;
    this.time = time;
  }

  async connect(config: FiscalPrinterConfig): Promise<void> {
    // Cleared before the attempt, so a failed connect leaves the adapter unconnected and not
    // talking to the printer it had before.
    this.conversation = null;
    this.detail = null;
    try {
      this.conversation = await openConversation(new WecLine(config, this.db, this.time));
    } catch (error) {
      throw new Error(`Stampante Ditron non raggiungibile (${config.ip}): ${messageOf(error)}`);
    }
  }

  async disconnect(): Promise<void> {
    this.conversation = null;
  }

  async printReceipt(receipt: ReceiptDocument): Promise<FiscalResult> {
    // The printed amount is taken from the receipt, not from the printer, and is added only to a
    // successful result.
    const result = await printDocument(this.connected(), receiptBatch(receipt));
    return result.success ? { ...result, amountCents: receipt.payment.amountCents } : result;
  }

  async printVoid(receipt: VoidRef): Promise<FiscalResult> {
    return printDocument(this.connected(), voidBatch(receipt));
  }

  async printXReport(): Promise<FiscalResult> {
    return printXReport(this.connected());
  }

  async printZReport(): Promise<FiscalResult> {
    return printZReport(this.connected());
  }

  /**
   * Uses the answers from the connect unless something was printed since. The result depends on
   * the till's memory of this printer id too, which outlives the conversation.
   */
  async queryHealth(isDayOverdue: IsDayOverdue = () => false): Promise<PrinterHealth> {
    const conversation = this.connected();
    if (conversation.isStale) await this.readStatusAgain(conversation);
    // Until a later reference has been read, the one from the connect stands in for it.
    const { line, status, flagsAtConnect, wasRefused, documentBefore, documentAfter = documentBefore } = conversation;
    const zNumber = documentReferenceIn(documentAfter)?.zNumber ?? null;
    // The printer is asked about the day only when the number is known and the till finds it
    // overdue. An unreadable answer is null and doesn't count as open.
    const needsZClosure = zNumber !== null && isDayOverdue(zNumber) && (await this.isDayOpen()) === true;
    // The flags from the connect are passed on only after a refused document; otherwise
    // `refusedWith` is null.
    const { health, detail } = judgeHealth(
      { status, refusedWith: wasRefused ? flagsAtConnect : null, needsZClosure },
      memoryOf(line.config.id),
    );
    this.detail = detail;
    return health;
  }

  async healthDetail(): Promise<string | null> {
    return this.detail;
  }

  /**
   * Compares the last document before and after ours. Two equal references such as 00010000 mean
   * `unchanged`. Unless both have exactly eight digits the fate is `unknown`, which is also the
   * outcome without a conversation.
   */
  async documentAfterRefusal(): Promise<DocumentFate> {
    const whole = (reference: string | undefined) => (/^\d{8}$/.test(reference ?? '') ? reference! : null);
    const before = whole(this.conversation?.documentBefore);
    const after = whole(this.conversation?.documentAfter);
    if (before === null || after === null) return { fate: 'unknown', before, after };
    return { fate: before === after ? 'unchanged' : 'changed', before, after };
  }

  async readInfo(): Promise<RtInfo> {
    return readInfo(this.connected().line);
  }

  async readSettings(): Promise<RtSettings> {
    return readSettings(this.connected().line);
  }

  async configure(change: RtConfigChange): Promise<ConfigResult> {
    // The connection is looked up when `write` runs, not when it is handed over.
    const write = async () => writeChange(this.connected().line, change);
    return applyChange(this, change, { refusalOf: ditronRefusalOf, onClosedDay: ON_CLOSED_DAY, write });
  }

  async afterClosedDay(write: () => Promise<ConfigResult>): Promise<ConfigResult> {
    // The write runs only when closedDayRefusal gives no refusal.
    return (await closedDayRefusal(() => this.isDayOpen())) ?? (await write());
  }

  async verifySettings(): Promise<SettingsVerdict> {
    if (!this.conversation) return { status: 'unread', detail: NOT_CONNECTED };
    // The callback lets the check switch the e-receipts on through configure, so that change
    // passes the same rules as one asked for by the manager.
    return verifySettings(this.conversation.line, () => this.configure({ kind: 'ereceipt', enabled: true }));
  }

  async collectDigitalCopy(receipt: VoidRef, config: FiscalPrinterConfig): Promise<DigitalCopyResult> {
    // Works without a connect, and with a config that may differ from the connected one.
    return collectDigitalCopy(new WecLine(config, this.db, this.time), receipt);
  }

  private connected(): Conversation {
    if (!this.conversation) throw new Error(NOT_CONNECTED);
    return this.conversation;
  }

  /**
   * Null means that the printer's answer couldn't be had. Only a WecError is turned into it; other
   * errors, such as a missing connection, are thrown on.
   */
  private async isDayOpen(): Promise<boolean | null> {
    try {
      const { answers } = await this.connected().line.read('INFO 4', [INFO.dayState]);
      return dayOpenIn(answers[0]);
    } catch (error) {
      if (error instanceof WecError) return null;
      throw error;
    }
  }

  private async readStatusAgain(conversation: Conversation): Promise<void> {
    // Cleared before the question, so a failed read isn't tried again at each health query.
    conversation.isStale = false;
    try {
      const commands = [INFO.lastDocument, INFO.lastClosure, INFO.status];
      const { answers, error } = await conversation.line.read('stato dopo un documento', commands);
      // A missing closure or status keeps its earlier value. A missing document becomes undefined,
      // so queryHealth falls back on the one from the connect and documentAfterRefusal says
      // `unknown`.
      const [documentAfter, lastClosure = conversation.lastClosure, status = conversation.status] = answers;
      Object.assign(conversation, { documentAfter, lastClosure, status });
      logStatus(conversation.line.config.id, { lastClosure, status, error });
    } catch (error) {
      // The failure is only logged, so health can still be judged from the earlier answers.
      log.warn('[ditron] stato non riletto dopo il documento: valgono le risposte del connect', messageOf(error));
    }
  }
}
