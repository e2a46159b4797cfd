import { HttpFailure, sendOnce } from '../../../platform/http/send-once';
import type { FiscalPrinterConfig } from '../printer-config';
import { RtUnreachableError, unreachable } from '../rt-unreachable-error';
import { dayOpenIn, isAccepted, isConclusive, refusalOf, responseDataOf } from './answer';
import { directIo, QUERY_RT_STATUS } from './commands';

const DEFAULT_PATH = '/cgi-bin/fpmate.cgi';
/** For everything that prints nothing. */
export const SHORT_BUDGET_MS = 5000;

const INCOMPLETE_ANSWER = 'risposta della RT incompleta';

const HEADERS = {
  'Content-Type': 'text/xml; charset=utf-8',
  // Nothing on the way may answer from a cache.
  'If-Modified-Since': 'Thu, 01 Jan 1970 00:00:00 GMT',
};

const inEnvelope = (command: string) =>
  [
    '<?xml version="1.0" encoding="utf-8"?>',
    '<s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/">',
    '<s:Body>',
    command,
    '</s:Body>',
    '</s:Envelope>',
  ].join('\n');

/** The commands of one printer, each asked once: whether to ask again is for the queue to decide. */
export class EpsonLine {
  readonly config: FiscalPrinterConfig;

  constructor(config: FiscalPrinterConfig) {
    this.config = config;
  }

  /** The address of something that the printer itself serves. */
  urlOf(path: string): string {
    const { ip, port } = this.config;
    return `http://${ip}${port === null ? '' : `:${port}`}${path}`;
  }

  /** The printer's answer as it wrote it. */
  async post(command: string, budgetMs = this.config.timeoutMs): Promise<string> {
    const url = this.urlOf(`${this.config.endpoint ?? DEFAULT_PATH}?timeout=${budgetMs}`);
    const request = { method: 'POST', url, headers: HEADERS, body: inEnvelope(command), timeoutMs: budgetMs } as const;
    const { status, body } = await sendOnce(request).catch((error: unknown) => {
      if (error instanceof HttpFailure && error.kind === 'cut') throw new RtUnreachableError(INCOMPLETE_ANSWER);
      return unreachable(error);
    });
    const answer = new TextDecoder().decode(body);
    if (status < 200 || status > 299) throw new Error(`HTTP ${status}: ${answer.slice(0, 120)}`);
    return answer;
  }

  /** Half an answer isn't a refusal: the document would be printed again, or its copy given up, for nothing. */
  async postForVerdict(command: string, budgetMs?: number): Promise<string> {
    const answer = await this.post(command, budgetMs);
    if (!isConclusive(answer)) throw new RtUnreachableError(INCOMPLETE_ANSWER);
    return answer;
  }

  /** Null when the printer refuses. */
  async askDirectIo(code: string, data: string): Promise<string | null> {
    const answer = await this.post(directIo(code, data), SHORT_BUDGET_MS);
    return isAccepted(answer) ? (responseDataOf(answer) ?? '') : null;
  }

  /** The last Z report that the printer has stored; null when there is none. */
  async getZReport(): Promise<string | null> {
    const headers = { 'Cache-Control': 'no-cache', 'If-Modified-Since': HEADERS['If-Modified-Since'] };
    const url = this.urlOf('/www/json_files/zrep.json');
    const { status, body } = await sendOnce({ method: 'GET', url, headers, timeoutMs: SHORT_BUDGET_MS }).catch(
      unreachable,
    );
    if (status === 404) return null;
    if (status < 200 || status > 299) throw new Error(`zrep.json: HTTP ${status}`);
    return new TextDecoder().decode(body);
  }

  async readDirectIo(code: string, data: string): Promise<string> {
    const answer = await this.postForVerdict(directIo(code, data), SHORT_BUDGET_MS);
    if (!isAccepted(answer)) throw new Error(`${code} rifiutato: ${refusalOf(answer)}`);
    return responseDataOf(answer) ?? '';
  }

  /** Null when the printer doesn't say. */
  async isDayOpen(): Promise<boolean | null> {
    const answer = await this.post(QUERY_RT_STATUS, SHORT_BUDGET_MS);
    return isAccepted(answer) ? dayOpenIn(answer) : null;
  }
}
