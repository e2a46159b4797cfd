import { concatBytes } from '@noble/hashes/utils.js';

export interface HttpResponse {
  status: number;
  body: Uint8Array;
}

const CR = 13;
const LF = 10;

/** Null for an answer that isn't whole. `ended` says that the connection brings no more. */
export function parseResponse(bytes: Uint8Array, ended: boolean): HttpResponse | null {
  const headEnd = endOfHead(bytes);
  const head = textOf(bytes.subarray(0, headEnd));
  const status = Number(/^HTTP\/1\.\d (\d{3})/.exec(head)?.[1] ?? 0);
  if (status === 0) return null;

  const rest = bytes.subarray(headEnd);
  const length = /^content-length: *(\d+)/im.exec(head)?.[1];
  let body: Uint8Array | null;
  if (/^transfer-encoding: *chunked/im.test(head)) body = unchunked(rest);
  else if (length !== undefined) body = rest.length >= Number(length) ? rest.subarray(0, Number(length)) : null;
  else body = ended ? rest : null;
  return body && { status, body };
}

const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

function endOfHead(bytes: Uint8Array): number {
  for (let lf = bytes.indexOf(LF, 3); lf !== -1; lf = bytes.indexOf(LF, lf + 1)) {
    if (bytes[lf - 1] === CR && bytes[lf - 2] === LF) return lf + 1;
  }
  return 0;
}

function unchunked(bytes: Uint8Array): Uint8Array | null {
  const chunks: Uint8Array[] = [];
  let at = 0;
  for (;;) {
    const lineEnd = bytes.indexOf(LF, at);
    const size = lineEnd === -1 ? NaN : parseInt(textOf(bytes.subarray(at, lineEnd)), 16);
    const end = lineEnd + 1 + size;
    if (size === 0) return concatBytes(...chunks);
    if (!(end <= bytes.length)) return null;
    chunks.push(bytes.subarray(lineEnd + 1, end));
    // A chunk closes with a line end of its own.
    at = end + 2;
  }
}
