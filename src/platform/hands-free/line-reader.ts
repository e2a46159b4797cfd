const LINE_ENDS = new Set([10, 13]);

/** Puts lines together from bytes as they come. Names may be cut between two bytes of one letter. */
export function lineReader(hear: (line: string) => void): (bytes: Uint8Array) => void {
  let line: number[] = [];
  return (bytes) => {
    for (const byte of bytes) {
      if (!LINE_ENDS.has(byte)) line.push(byte);
      else if (line.length > 0) {
        const text = new TextDecoder().decode(Uint8Array.from(line));
        line = [];
        hear(text);
      }
    }
  };
}
