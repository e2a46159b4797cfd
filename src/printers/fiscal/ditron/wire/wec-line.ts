import { messageOf } from '../../../../domain/message-of';
import type { HttpResponse } from '../../../../platform/http/response-reader';
import { MAX_FILE_BYTES, sendOnce, StrangerFailure, type HttpRequest } from '../../../../platform/http/send-once';
import { log } from '../../../../platform/log';
import { isKnownPrinter, readPrinterCertificate } from '../../../../store/settings/printer-certificates';
import type { LocalDb } from '../../../../store/local-db';
import type { DriverTime } from '../../driver-time';
import type { FiscalPrinterConfig } from '../../printer-config';
import { unreachable } from '../../rt-unreachable-error';
import { memoryOf } from '../rt-memory';
import { expectedAnswers, isError, type Answers } from './answers';

export const WEC_PORT = 443;
const DEFAULT_PATH = '/cmd/wec';
/** For everything that prints nothing. */
export const SHORT_LIMIT_MS = 4000;

/** The printer refuses a batch, in its own words. */
export class WecError extends Error {}

const PREPARATIONS = new Set(['CLEAR', 'RESPRN', 'CHIAVE REG', 'SETP ABORTFILE=SI']);

function nameOf(commands: readonly string[]): string {
  const name = commands.find((command) => !PREPARATIONS.has(command)) ?? commands[0] ?? '';
  return name.length > 40 ? `${name.slice(0, 40)}…` : name;
}

/** The batches of one printer, each sent once: whether to send again is for the queue to decide. */
export class WecLine {
  readonly config: FiscalPrinterConfig;
  readonly time: DriverTime;
  private readonly db: LocalDb;

  constructor(config: FiscalPrinterConfig, db: LocalDb, time: DriverTime) {
    this.config = config;
    this.db = db;
    this.time = time;
  }

  /** The answer as the printer wrote it. Fails with a `WecError` when it refuses. */
  async send(commands: readonly string[], limitMs = this.config.timeoutMs): Promise<string> {
    const comando = nameOf(commands);
    const start = this.time.elapsed();
    const elapsed = () => Math.round(this.time.elapsed() - start);
    let text: string;
    try {
      text = await this.post(`${[...commands, 'wecfine'].join('\n')}\n`, limitMs);
    } catch (error) {
      const ms = elapsed();
      const errore = ms >= limitMs ? `timeout (${limitMs} ms)` : messageOf(error);
      log.warn('[ditron] richiesta fallita', { comando, ms, errore });
      throw error;
    }
    const ms = elapsed();
    if (isError(text)) {
      const errore = text.trim();
      log.warn('[ditron] richiesta rifiutata', { comando, ms, errore });
      throw new WecError(errore);
    }
    if (ms >= limitMs / 2) log.info('[ditron] risposta lenta', { comando, ms, limite: limitMs });
    return text;
  }

  /** One line for each command. `reading` names it in the log. */
  async read(reading: string, commands: readonly string[], limitMs = SHORT_LIMIT_MS): Promise<Answers> {
    const answers = expectedAnswers(await this.send([...commands, 'CLEAR'], limitMs), commands.length);
    this.noteIgnored(reading, answers.trailing);
    return answers;
  }

  noteIgnored(reading: string, lines: readonly string[]): void {
    const { ignoredLines } = memoryOf(this.config.id);
    const text = lines.join('\n');
    if (text !== '' && text !== ignoredLines.get(reading)) {
      log.info('[ditron] righe dopo le risposte attese, ignorate', { lettura: reading, righe: lines });
    }
    ignoredLines.set(reading, text);
  }

  /** A file that the printer serves. */
  get(path: string) {
    const { timeoutMs } = this.config;
    return this.ask({ method: 'GET', url: this.urlOf(path), timeoutMs, maxBytes: MAX_FILE_BYTES });
  }

  private async post(body: string, timeoutMs: number): Promise<string> {
    const url = this.urlOf(this.config.endpoint ?? DEFAULT_PATH);
    const headers = { 'Content-Type': 'text/plain' };
    const request = { method: 'POST', url, headers, body, timeoutMs } as const;
    const response = await this.ask(request).catch(unreachable);
    if (response.status < 200 || response.status > 299) throw new Error(`HTTP ${response.status}`);
    return new TextDecoder().decode(response.body);
  }

  /** The printer signs its own certificate: it is known by that, and another one is sent nothing until somebody takes it. */
  private async ask(request: HttpRequest): Promise<HttpResponse> {
    const { db } = this;
    const { id } = this.config;
    const certificate = readPrinterCertificate(db, id);
    try {
      const response = await sendOnce({ ...request, certificate });
      if (certificate !== null) isKnownPrinter(db, id, certificate);
      return response;
    } catch (error) {
      if (!(error instanceof StrangerFailure) || !isKnownPrinter(db, id, error.certificate)) throw error;
      return sendOnce({ ...request, certificate: error.certificate });
    }
  }

  private urlOf(path: string): string {
    const { ip, port } = this.config;
    return `https://${ip}:${port ?? WEC_PORT}${path}`;
  }
}
