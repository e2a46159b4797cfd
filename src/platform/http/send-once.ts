import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { openTcp } from '../tcp/index';
import { ResponseReader } from './response-reader';
import type { HttpResponse } from './response-reader';

interface HttpRequest {
  method: 'GET' | 'POST';
  /** Plain http, unless `selfSigned` says otherwise. */
  url: string;
  /** The device speaks https with a certificate that it signed itself. Nothing that leaves the local network may set it. */
  selfSigned?: boolean;
  headers?: Record<string, string>;
  body?: string;
  timeoutMs: number;
  /** More than any device says when it is asked something; a file may be larger. */
  maxBytes?: number;
}

export const MAX_ANSWER_BYTES = 256 * 1024;
export const MAX_FILE_BYTES = 8 * 1024 * 1024;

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
  const { timeoutMs, selfSigned, maxBytes = MAX_ANSWER_BYTES } = request;
  const { hostname, port } = new URL(request.url);
  const bytes = bytesOf(request);
  return new Promise((resolve, reject) => {
    let connected = false;
    let isOver = false;
    const reader = new ResponseReader(maxBytes);
    const fail = (kind: HttpFailureKind, message: string) => {
      reject(new HttpFailure(connected ? kind : 'unsent', message));
      end();
    };
    const settle = (response: HttpResponse) => {
      resolve(response);
      end();
    };

    const socket = openTcp(
      { host: hostname, port: Number(port || (selfSigned ? 443 : 80)), connectTimeoutMs: timeoutMs, selfSigned },
      {
        connected(line) {
          connected = true;
          line.write(bytes, (error) => error && fail('unanswered', error.message));
        },
        received(more) {
          if (isOver) return;
          const response = reader.push(more);
          if (response) settle(response);
          else if (reader.isEndless()) fail('cut', 'la risposta non finisce mai');
        },
        failed: ({ message }) => fail('unanswered', message),
        closed() {
          if (isOver) return;
          const response = reader.end();
          if (response) settle(response);
          else fail('cut', 'la connessione si è chiusa prima della risposta');
        },
      },
    );
    const limit = setTimeout(() => fail('unanswered', `nessuna risposta entro ${timeoutMs} ms`), timeoutMs);
    const end = () => {
      isOver = true;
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
