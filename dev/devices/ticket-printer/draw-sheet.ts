import type { PrintedLine, Sheet, Style } from './decode-escpos';

type Ink = (text: string, style: Style) => string;

const PLAIN_INK: Ink = (text) => text;

/** Bold and white on black, for a terminal. */
export const TERMINAL_INK: Ink = (text, { bold, inverted }) =>
  bold || inverted ? `${bold ? '\x1b[1m' : ''}${inverted ? '\x1b[7m' : ''}${text}\x1b[0m` : text;

/** The paper, line by line. What doesn't fit goes on below, as it does on the printer. */
export const drawSheet = (sheet: Sheet, lineWidth: number, ink = PLAIN_INK): string[] =>
  sheet.lines.flatMap((line) => rowsOf(line, lineWidth).map((row) => drawRow(row, line.align, lineWidth, ink)));

type Piece = PrintedLine['pieces'][number];

function rowsOf({ pieces }: PrintedLine, lineWidth: number): Piece[][] {
  const rows: Piece[][] = [[]];
  let room = lineWidth;
  for (const { text, style } of pieces) {
    // A character of double width covers the next cell too.
    let rest = Array.from(text, (character) => character.padEnd(style.width)).join('');
    while (rest !== '') {
      if (room === 0) {
        rows.push([]);
        room = lineWidth;
      }
      const fits = rest.slice(0, room);
      rows.at(-1)!.push({ text: fits, style });
      rest = rest.slice(fits.length);
      room -= fits.length;
    }
  }
  return rows;
}

const INDENT: Record<PrintedLine['align'], (free: number) => number> = {
  left: () => 0,
  center: (free) => Math.floor(free / 2),
  right: (free) => free,
};

function drawRow(row: Piece[], align: PrintedLine['align'], lineWidth: number, ink: Ink): string {
  const free = row.reduce((room, { text }) => room - text.length, lineWidth);
  const indent = INDENT[align](free);
  return ' '.repeat(indent) + row.map(({ text, style }) => ink(text, style)).join('') + ' '.repeat(free - indent);
}
