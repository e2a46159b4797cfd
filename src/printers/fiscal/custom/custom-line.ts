import { MAX_FILE_BYTES, sendOnce } from '../../../platform/http/send-once';
import { toBase64 } from '../../../platform/base64';
import { HttpLine } from '../http-line';
import type { FiscalPrinterConfig } from '../printer-config';
import { isConclusive } from './answer';

const DEFAULT_PATH = '/xml/printer.htm';
/** For everything that prints nothing. */
export const READ_BUDGET_MS = 5000;

export class CustomLine extends HttpLine {
  protected readonly isConclusive = isConclusive;

  post(body: string, timeoutMs = this.config.timeoutMs): Promise<string> {
    const headers = { 'Content-Type': 'text/plain', ...authorization(this.config) };
    return this.send(this.config.endpoint ?? DEFAULT_PATH, headers, body, timeoutMs);
  }

  download(path: string) {
    const { timeoutMs } = this.config;
    const url = this.urlOf(`/${path.replace(/^\/+/, '')}`);
    return sendOnce({ method: 'GET', url, headers: authorization(this.config), timeoutMs, maxBytes: MAX_FILE_BYTES });
  }
}

function authorization({ username, password }: FiscalPrinterConfig): Record<string, string> {
  if (username === null || password === null) return {};
  const secret = `${username}:${password}`;
  const bytes = Uint8Array.from({ length: secret.length }, (_, index) => secret.charCodeAt(index));
  return { Authorization: `Basic ${toBase64(bytes)}` };
}
