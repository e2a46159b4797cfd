import { expect, it } from 'vitest';
import { createLineReader, MAX_LINE_BYTES } from './line-reader';

const full = 'x'.repeat(MAX_LINE_BYTES);

it.each<[what: string, chunks: string[], heard: string[]]>([
  ['several lines in a chunk, and one over several', ['uno\n\ndue\nt', 'r', 'e\n'], ['uno', 'due', 'tre']],
  ['a letter cut in two', ['tè\n'], ['tè']],
  ['the longest line', [full, '\n'], [full]],
  ['a longer one, and what follows', [full, 'x', 'and more', '\nuno\n'], ['too long', 'uno']],
  ['a longer one that ends in its chunk', [`${full}x\nuno\n`], ['too long', 'uno']],
])('reads %s', (_what, chunks, heard) => {
  const lines: string[] = [];
  const read = createLineReader({ line: (text) => lines.push(text), tooLong: () => lines.push('too long') });
  const bytes = chunks.map((chunk) => new TextEncoder().encode(chunk));
  for (const chunk of bytes) {
    const half = chunk.length < 10 ? Math.ceil(chunk.length / 2) : chunk.length;
    read(chunk.slice(0, half));
    read(chunk.slice(half));
  }
  expect(lines).toEqual(heard);
});
