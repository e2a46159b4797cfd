import { concatBytes } from '@noble/hashes/utils.js';

/** What one device may make another keep in memory. */
export const MAX_LINE_BYTES = 1024 * 1024;

const LINE_FEED = 10;

interface LineEvents {
  line(text: string): void;
  /** Once for each such line, which is then skipped to its end. */
  tooLong(): void;
}

/** Takes the bytes as they come in, and tells of the lines in them. */
export function createLineReader(on: LineEvents): (chunk: Uint8Array) => void {
  const utf8 = new TextDecoder();
  let pending: Uint8Array[] = [];
  let pendingBytes = 0;
  let isSkipping = false;

  /** False when the line has become too long, which empties it. */
  function keep(segment: Uint8Array): boolean {
    pending.push(segment);
    pendingBytes += segment.length;
    if (pendingBytes <= MAX_LINE_BYTES) return true;
    pending = [];
    pendingBytes = 0;
    on.tooLong();
    return false;
  }

  function endLine(segment: Uint8Array): void {
    if (isSkipping) return void (isSkipping = false);
    if (!keep(segment)) return;
    const line = concatBytes(...pending);
    pending = [];
    pendingBytes = 0;
    if (line.length > 0) on.line(utf8.decode(line));
  }

  return (chunk) => {
    let from = 0;
    for (let end = chunk.indexOf(LINE_FEED); end >= 0; end = chunk.indexOf(LINE_FEED, from)) {
      endLine(chunk.subarray(from, end));
      from = end + 1;
    }
    if (!isSkipping && from < chunk.length) isSkipping = !keep(chunk.subarray(from));
  };
}
