const STX = 0x02;
const ETX = 0x03;
export const ACK = 0x06;
const NAK = 0x15;

/** What has arrived so far, made out. "nack": the printer refused the frame. */
export type SerialReply =
  | { kind: 'nack' }
  | { kind: 'incomplete' }
  | { kind: 'corrupt' }
  | { kind: 'error'; code: string }
  /** `rest`: what came behind the answer. */
  | { kind: 'reply'; payload: string; rest: Uint8Array };

const bytesOf = (text: string) => Uint8Array.from({ length: text.length }, (_, index) => text.charCodeAt(index));
const textOf = (bytes: Uint8Array) => Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');

const checksum = (text: string) => String(bytesOf(text).reduce((sum, byte) => (sum + byte) % 100, 0)).padStart(2, '0');

export function buildFrame(counter: number, command: string): Uint8Array {
  const head = `${String(counter).padStart(2, '0')}0${command}`;
  return Uint8Array.from([STX, ...bytesOf(head + checksum(head)), ETX]);
}

export function parseReply(received: Uint8Array): SerialReply {
  if (received[0] === NAK) return { kind: 'nack' };
  const bytes = received[0] === ACK ? received.subarray(1) : received;
  if (bytes.length > 0 && bytes[0] !== STX) return parseBareError(textOf(bytes));
  const end = bytes.indexOf(ETX);
  if (end === -1) return { kind: 'incomplete' };
  const content = textOf(bytes.subarray(1, end));
  const body = content.slice(0, -2);
  if (content.length < 5 || content.slice(-2) !== checksum(body)) return { kind: 'corrupt' };
  const payload = body.slice(3);
  const code = errorCodeOf(payload);
  return code === undefined ? { kind: 'reply', payload, rest: bytes.slice(end + 1) } : { kind: 'error', code };
}

const errorCodeOf = (text: string) => /^ERR(\d\d)/.exec(text)?.[1];

/** Some errors come without a frame around them. */
function parseBareError(text: string): SerialReply {
  const code = errorCodeOf(text);
  if (code !== undefined) return { kind: 'error', code };
  return { kind: text.length < 5 && 'ERR'.startsWith(text.slice(0, 3)) ? 'incomplete' : 'corrupt' };
}
