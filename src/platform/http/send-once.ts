import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { openTcp } from '../tcp/index';
import { parseResponse } from './parse-response';
import type { HttpResponse } from './parse-response';

interface HttpRequest {
  method: 'GET' | 'POST';
  /** Plain http, unless `selfSigned` says otherwise. */
  url: string;
  /** The device speaks https with a certificate that it signed itself. Nothing that leaves the local network may set it. */
  selfSigned?: boolean;
  headers?: Record<string, string>;
  body?: string;
  timeoutMs: number;
}

/** "unsent": there was no connection, so the request had no effect. "cut": it ended before the answer was whole. */
type HttpFailureKind = 'unsent' | 'unanswered' | 'cut';

export class HttpFailure extends Error {
  readonly kind: HttpFailureKind;

  constructor(kind: HttpFailureKind, message: string) {
    super(message);
    this.kind = kind;
  }
}

/**
 * One request to a device on the local network, on a connection of its own and sent exactly once. The HTTP clients of
 * browsers and of Android quietly repeat a request when a connection that they kept dies before the answer: a printer
 * that had already printed would print again.
 */
export async function sendOnce(request: HttpRequest): Promise<HttpResponse> {
  const { timeoutMs, selfSigned } = request;
  const { hostname, port } = new URL(request.url);
  const bytes = bytesOf(request);
  return new Promise((resolve, reject) => {
    let connected = false;
    let received = new Uint8Array(0);
    const fail = (kind: HttpFailureKind, message: string) => {
      reject(new HttpFailure(connected ? kind : 'unsent', message));
      end();
    };
    const readAnswer = (ended: boolean) => {
      const response = parseResponse(received, ended);
      if (response) {
        resolve(response);
        end();
      } else if (ended) fail('cut', 'la connessione si è chiusa prima della risposta');
    };

    const socket = openTcp(
      { host: hostname, port: Number(port || (selfSigned ? 443 : 80)), connectTimeoutMs: timeoutMs, selfSigned },
      {
        connected(line) {
          connected = true;
          line.write(bytes, (error) => error && fail('unanswered', error.message));
        },
        received(more) {
          received = concatBytes(received, more);
          readAnswer(false);
        },
        failed: ({ message }) => fail('unanswered', message),
        closed: () => readAnswer(true),
      },
    );
    const limit = setTimeout(() => fail('unanswered', `nessuna risposta entro ${timeoutMs} ms`), timeoutMs);
    const end = () => {
      clearTimeout(limit);
      socket.destroy();
    };
  });
}

function bytesOf({ method, url, headers, body = '' }: HttpRequest): Uint8Array {
  const { host, pathname, search } = new URL(url);
  const content = utf8ToBytes(body);
  const lines = Object.entries({ Host: host, Connection: 'close', 'Content-Length': content.length, ...headers });
  const head = [`${method} ${pathname}${search} HTTP/1.1`, ...lines.map(([name, value]) => `${name}: ${value}`)];
  return concatBytes(utf8ToBytes(`${head.join('\r\n')}\r\n\r\n`), content);
}
