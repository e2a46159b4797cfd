import { stripVTControlCharacters } from 'node:util';

/** A printed sheet, for whoever tries the till out on one machine. */
export function showInTerminal(printer: string, paper: readonly string[]): void {
  const width = Math.max(printer.length + 1, ...paper.map((line) => stripVTControlCharacters(line).length));
  const edge = (text: string) => text.padEnd(width + 2, '─');
  const sheet = [`┌${edge(`─ ${printer} `)}┐`, ...paper.map((line) => `│ ${line} │`), `└${edge('')}┘`].join('\n');
  // Bold and large letters are for eyes: a file or another program gets the plain text.
  console.log(process.stdout.isTTY ? sheet : stripVTControlCharacters(sheet));
}
