import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { SerialLink } from '../../transports/serial-link';
import { ON_CLOSED_DAY } from '../custom/settings-rules';
import type { FiscalResult } from '../documents/fiscal-result';
import type { ReceiptDocument } from '../documents/receipt-document';
import type { VoidRef } from '../documents/void-ref';
import { REAL_TIME, type DriverTime } from '../driver-time';
import type { FiscalAdapter } from '../fiscal-adapter';
import type { FiscalPrinterConfig } from '../printer-config';
import { applyChange } from '../readings/apply-change';
import { closedDayRefusal, NOT_CONNECTED } from '../readings/config-results';
import type { ConfigResult, RtConfigChange } from '../readings/configuration';
import type { RtInfo, RtSettings } from '../readings/records';
import { CommandLine, Refused } from './command-line';
import { settingRefusal, writeSetting } from './configure';
import {
  CANCEL_OPEN_RECEIPT,
  CLOSE_RECEIPT,
  CUT_RECEIPT,
  LOTTERY_CODE,
  receiptCommands,
  RESET_DOCUMENT,
  voidCommand,
  voidRefusal,
  X_REPORT,
  Z_REPORT,
} from './document-commands';
import { findPrinter, READ_TIMEOUT_MS, type PortMemory } from './find-printer';
import { readInfo, readSettings } from './readings';
import { ASK, dayOpenIn, lastDocumentIn, lastZIn, textIn } from './status-answers';

const REPORT_MIN_TIMEOUT_MS = 60_000;

const THIS_TILL: PortMemory = { port: null };

interface Options {
  time?: DriverTime;
  memory?: PortMemory;
}

/** The printer built into a till. */
export class CustomSerialAdapter implements FiscalAdapter {
  private readonly line: CommandLine;
  private readonly time: DriverTime;
  private readonly memory: PortMemory;
  private config: FiscalPrinterConfig | null = null;
  private serialNumber: string | undefined;

  constructor(link: SerialLink, { time = REAL_TIME, memory = THIS_TILL }: Options = {}) {
    this.line = new CommandLine(link);
    this.time = time;
    this.memory = memory;
  }

  async connect(config: FiscalPrinterConfig): Promise<void> {
    await findPrinter(this.line, this.memory);
    this.config = config;
    try {
      const answer = await this.line.send(ASK.serialNumber, { timeoutMs: READ_TIMEOUT_MS });
      this.serialNumber = textIn(answer) ?? undefined;
    } catch (error) {
      log.warn('[custom-serial] matricola non letta', messageOf(error));
    }
  }

  async disconnect(): Promise<void> {
    this.config = null;
    this.serialNumber = undefined;
    await this.line.close();
  }

  async printReceipt(receipt: ReceiptDocument): Promise<FiscalResult> {
    this.connected();
    await this.cancelOpenReceipt(false);
    let sent = '';
    try {
      for (const command of receiptCommands(receipt)) await this.send((sent = command));
      await this.sendOnce((sent = CLOSE_RECEIPT));
    } catch (error) {
      const isRefused = error instanceof Refused;
      if (sent === CLOSE_RECEIPT && !isRefused) throw error;
      await this.cancelOpenReceipt();
      return { ...this.notIssued(error), lotteryRefused: isRefused && sent.startsWith(LOTTERY_CODE) };
    }
    return { ...(await this.issued()), amountCents: receipt.payment.amountCents };
  }

  async printVoid(receipt: VoidRef): Promise<FiscalResult> {
    this.connected();
    let isPrinting = false;
    try {
      mustAgree(await this.send(voidCommand(receipt, 'check')));
      isPrinting = true;
      mustAgree(await this.sendOnce(voidCommand(receipt, 'print')));
      await this.sendOnce(CLOSE_RECEIPT);
    } catch (error) {
      if (isPrinting && !(error instanceof Refused)) throw error;
      await this.tryTo(RESET_DOCUMENT);
      return this.notIssued(error);
    }
    return this.issued();
  }

  printXReport(): Promise<FiscalResult> {
    return this.report(X_REPORT);
  }

  async printZReport(): Promise<FiscalResult> {
    const result = await this.report(Z_REPORT);
    if (!result.success) return result;
    const closure = lastZIn(await this.tryTo(ASK.lastZ));
    return closure === null ? result : { ...result, zRepNumber: String(closure) };
  }

  async readInfo(): Promise<RtInfo> {
    this.connected();
    return readInfo(this.line, this.time);
  }

  async readSettings(): Promise<RtSettings> {
    this.connected();
    return readSettings(this.line, this.time);
  }

  configure(change: RtConfigChange): Promise<ConfigResult> {
    const send = (command: string, timeoutMs?: number) => this.send(command, timeoutMs);
    return applyChange(this, change, {
      refusalOf: settingRefusal,
      onClosedDay: ON_CLOSED_DAY,
      write: () => writeSetting(send, change),
    });
  }

  async afterClosedDay(write: () => Promise<ConfigResult>): Promise<ConfigResult> {
    const readDayOpen = async () => {
      try {
        return dayOpenIn(await this.send(ASK.dailyCounters, READ_TIMEOUT_MS));
      } catch (error) {
        if (error instanceof Refused) return null;
        throw error;
      }
    };
    return (await closedDayRefusal(readDayOpen)) ?? (await write());
  }

  private connected(): FiscalPrinterConfig {
    if (!this.config) throw new Error(NOT_CONNECTED);
    return this.config;
  }

  private async send(command: string, timeoutMs = this.connected().timeoutMs): Promise<string> {
    return this.line.send(command, { timeoutMs });
  }

  /** For what puts a document on paper. */
  private async sendOnce(command: string): Promise<string> {
    return this.line.send(command, { timeoutMs: this.connected().timeoutMs, isOnce: true });
  }

  /** For what nothing depends on. An empty answer, in which nothing is found, stands for none. */
  private async tryTo(command: string, isLogged = true): Promise<string> {
    try {
      return await this.send(command);
    } catch (error) {
      if (isLogged) log.warn(`[custom-serial] ${command.slice(0, 4)} fallito`, messageOf(error));
      return '';
    }
  }

  private async cancelOpenReceipt(isLogged = true): Promise<void> {
    if ((await this.tryTo(CANCEL_OPEN_RECEIPT, isLogged)) === '') return;
    await this.tryTo(CLOSE_RECEIPT);
    await this.tryTo(CUT_RECEIPT);
  }

  /** The document is out: what it is called only the printer knows. */
  private async issued(): Promise<FiscalResult> {
    await this.tryTo(CUT_RECEIPT);
    const document = lastDocumentIn(await this.tryTo(ASK.lastDocument));
    const lastZ = lastZIn(await this.tryTo(ASK.lastZ));
    return {
      success: true,
      ...document,
      // It belongs to the closure that is still to come.
      zRepNumber: lastZ === null ? undefined : String(lastZ + 1),
      printerSerialNumber: this.serialNumber,
      at: this.now(),
    };
  }

  private async report(command: string): Promise<FiscalResult> {
    const timeoutMs = Math.max(this.connected().timeoutMs, REPORT_MIN_TIMEOUT_MS);
    try {
      await this.send(command, timeoutMs);
      return { success: true, at: this.now() };
    } catch (error) {
      if (error instanceof Refused) return this.refused(error);
      throw error;
    }
  }

  /** A printer without paper falls silent in the middle of a document: it may have the same one again. */
  private notIssued(error: unknown): FiscalResult {
    return { ...this.refused(error), neverSent: !(error instanceof Refused) };
  }

  private refused(error: unknown): FiscalResult {
    return { success: false, error: messageOf(error), at: this.now() };
  }

  private now(): string {
    return this.time.now().toISOString();
  }
}

function mustAgree(answer: string): void {
  const refusal = voidRefusal(answer);
  if (refusal !== null) throw new Refused(refusal);
}
