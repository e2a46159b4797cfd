const LINE_ENDS = new Set([10, 13]);
/** Longer than any name. What follows is dropped, also when the line never ends. */
const MAX_LINE_BYTES = 4096;

/** Puts lines together from bytes as they come. Names may be cut between two bytes of one letter. */
export function lineReader(hear: (line: string) => void): (bytes: Uint8Array) => void {
  const utf8 = new TextDecoder();
  let line: number[] = [];
  return (bytes) => {
    for (const byte of bytes) {
      if (!LINE_ENDS.has(byte)) {
        if (line.length < MAX_LINE_BYTES) line.push(byte);
      } else if (line.length > 0) {
        const text = utf8.decode(Uint8Array.from(line));
        line = [];
        hear(text);
      }
    }
  };
}
