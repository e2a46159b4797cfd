import { HttpFailure, sendOnce } from '../../platform/http/send-once';
import type { FiscalPrinterConfig } from './printer-config';
import { RtUnreachableError, unreachable } from './rt-unreachable-error';

const INCOMPLETE_ANSWER = 'risposta della RT incompleta';

/** One printer's web server. Each request is made once: whether to ask again is for the queue to decide. */
export abstract class HttpLine {
  readonly config: FiscalPrinterConfig;

  constructor(config: FiscalPrinterConfig) {
    this.config = config;
  }

  /** The printer's answer as it wrote it. */
  abstract post(body: string, timeoutMs?: number): Promise<string>;

  /** Whether the printer has said what became of the document. */
  protected abstract isConclusive(answer: string): boolean;

  /** Half an answer isn't a refusal: the document would be printed again, or its copy given up, for nothing. */
  async postForVerdict(body: string, timeoutMs?: number): Promise<string> {
    const answer = await this.post(body, timeoutMs);
    if (!this.isConclusive(answer)) throw new RtUnreachableError(INCOMPLETE_ANSWER);
    return answer;
  }

  /** The address of something that the printer itself serves. */
  urlOf(path: string): string {
    const { ip, port } = this.config;
    return `http://${ip}${port === null ? '' : `:${port}`}${path}`;
  }

  protected async send(path: string, headers: Record<string, string>, body: string, timeoutMs: number) {
    const request = { method: 'POST', url: this.urlOf(path), headers, body, timeoutMs } as const;
    const response = await sendOnce(request).catch((error: unknown) => {
      if (error instanceof HttpFailure && error.kind === 'cut') throw new RtUnreachableError(INCOMPLETE_ANSWER);
      return unreachable(error);
    });
    const answer = new TextDecoder().decode(response.body);
    if (response.status < 200 || response.status > 299) {
      throw new Error(`HTTP ${response.status}: ${answer.slice(0, 120)}`);
    }
    return answer;
  }
}
