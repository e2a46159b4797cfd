import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { openTcp } from '../tcp/index';
import { ResponseReader, type HttpResponse } from './response-reader';

export interface HttpRequest {
  method: 'GET' | 'POST';
  url: string;
  /** For https, which only devices of the house speak here: the certificate that this one is known by, as `TcpTarget` has it. */
  certificate?: string | null;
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

/** The device has another certificate than the one that it is known by. It was sent nothing. */
export class StrangerFailure extends HttpFailure {
  readonly certificate: string;

  constructor(certificate: string) {
    super('unsent', 'si presenta con un certificato nuovo, da confermare su questa cassa');
    this.certificate = certificate;
  }
}

/**
 * One request to a device on the local network, on a connection of its own and sent exactly once. The HTTP clients of
 * browsers and of Android quietly repeat a request when a connection that they kept dies before the answer: a printer
 * that had already printed would print again.
 */
export async function sendOnce(request: HttpRequest): Promise<HttpResponse> {
  const { timeoutMs, certificate, maxBytes = MAX_ANSWER_BYTES } = request;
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
      {
        host: hostname,
        port: Number(port || (certificate === undefined ? 80 : 443)),
        connectTimeoutMs: timeoutMs,
        certificate,
      },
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
        stranger: (shown) => reject(new StrangerFailure(shown)),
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
