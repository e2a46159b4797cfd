/*
 * Carries commands to the printer: wraps them in a SOAP envelope, posts them and gives back the
 * answer text. The direct commands come in two strengths: askDirectIo turns a refusal into null
 * for callers that can do without, readDirectIo throws with the reason. The stored Z report is
 * fetched apart from this, with a plain GET of a JSON file.
 */
import { sendOnce } from '../../../platform/http/send-once';
import { HttpLine } from '../http-line';
import { unreachable } from '../rt-unreachable-error';
import { dayOpenIn, isAccepted, isConclusive, refusalOf, responseDataOf } from './answer';
import { directIo, QUERY_RT_STATUS } from './commands';

const DEFAULT_PATH = '/cgi-bin/fpmate.cgi';
/** For everything that prints nothing. */
export const SHORT_BUDGET_MS = 5000;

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

export class EpsonLine extends HttpLine {
  protected readonly isConclusive = isConclusive;

  /**
   * The budget is used twice, as the timeout in the address and as the limit for send: 5000 gives
   * /cgi-bin/fpmate.cgi?timeout=5000 unless the configuration names another endpoint.
   */
  post(command: string, budgetMs = this.config.timeoutMs): Promise<string> {
    const path = `${this.config.endpoint ?? DEFAULT_PATH}?timeout=${budgetMs}`;
    return this.send(path, HEADERS, inEnvelope(command), budgetMs);
  }

  /** Null when the printer refuses. */
  async askDirectIo(code: string, data: string): Promise<string | null> {
    const answer = await this.post(directIo(code, data), SHORT_BUDGET_MS);
    // An accepted answer without data is an empty text, so null stays reserved for the refusal.
    return isAccepted(answer) ? (responseDataOf(answer) ?? '') : null;
  }

  /** The last Z report that the printer has stored; null when there is none. */
  async getZReport(): Promise<string | null> {
    const headers = { 'Cache-Control': 'no-cache', 'If-Modified-Since': HEADERS['If-Modified-Since'] };
    const url = this.urlOf('/www/json_files/zrep.json');
    const { status, body } = await sendOnce({ method: 'GET', url, headers, timeoutMs: SHORT_BUDGET_MS }).catch(
      unreachable,
    );
    // Just 404 means that there is no report. Other statuses outside 200 to 299 throw, or a
    // printer in trouble would look like one without a report.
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
