import { HttpFailure, MAX_FILE_BYTES, sendOnce } from '../../../platform/http/send-once';
import { toBase64 } from '../../../platform/base64';
import type { FiscalPrinterConfig } from '../printer-config';
import { RtUnreachableError, unreachable } from '../rt-unreachable-error';
import { isConclusive } from './answer';

const DEFAULT_PATH = '/xml/printer.htm';
/** For everything that prints nothing. */
export const READ_BUDGET_MS = 5000;

const INCOMPLETE_ANSWER = 'risposta della RT incompleta';

/** One printer's web server. Each request is made once: whether to ask again is for the queue to decide. */
export class CustomLine {
  readonly config: FiscalPrinterConfig;

  constructor(config: FiscalPrinterConfig) {
    this.config = config;
  }

  /** The printer's answer as it wrote it. */
  async post(body: string, timeoutMs = this.config.timeoutMs): Promise<string> {
    const url = this.urlOf(this.config.endpoint ?? DEFAULT_PATH);
    const headers = { 'Content-Type': 'text/plain', ...authorization(this.config) };
    const response = await sendOnce({ method: 'POST', url, headers, body, timeoutMs }).catch((error: unknown) => {
      if (error instanceof HttpFailure && error.kind === 'cut') throw new RtUnreachableError(INCOMPLETE_ANSWER);
      return unreachable(error);
    });
    const reply = new TextDecoder().decode(response.body);
    if (response.status < 200 || response.status > 299) {
      throw new Error(`HTTP ${response.status}: ${reply.slice(0, 120)}`);
    }
    return reply;
  }

  /** Half an answer isn't a refusal: the document would be printed again, or its copy given up, for nothing. */
  async postForVerdict(body: string): Promise<string> {
    const reply = await this.post(body);
    if (!isConclusive(reply)) throw new RtUnreachableError(INCOMPLETE_ANSWER);
    return reply;
  }

  download(path: string) {
    const { timeoutMs } = this.config;
    const url = this.urlOf(`/${path.replace(/^\/+/, '')}`);
    return sendOnce({ method: 'GET', url, headers: authorization(this.config), timeoutMs, maxBytes: MAX_FILE_BYTES });
  }

  private urlOf(path: string): string {
    const { ip, port } = this.config;
    return `http://${ip}${port === null ? '' : `:${port}`}${path}`;
  }
}

function authorization({ username, password }: FiscalPrinterConfig): Record<string, string> {
  if (username === null || password === null) return {};
  const secret = `${username}:${password}`;
  const bytes = Uint8Array.from({ length: secret.length }, (_, index) => secret.charCodeAt(index));
  return { Authorization: `Basic ${toBase64(bytes)}` };
}
