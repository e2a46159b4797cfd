import { expect, it } from 'vitest';
import { createEscPosEncoder, type EscPosEncoder } from './encoder';
import { wrapText } from './wrap-text';

/** Commands as hexadecimal numbers, letters as themselves. */
const written = (encoder: EscPosEncoder) =>
  Array.from(encoder.bytes(), (byte) =>
    byte > 0x20 && byte < 0x7f ? String.fromCharCode(byte) : byte.toString(16).padStart(2, '0'),
  ).join(' ');

it.each<[what: string, write: (encoder: EscPosEncoder) => EscPosEncoder, bytes: string]>([
  [
    'a sheet',
    (encoder) => encoder.initialize().align('center').line('AB').cut(),
    '1b @ 1c . 1b M 00 1b a 01 A B 0a 0a 0a 0a 0a 1d V 01',
  ],
  [
    'letters of double width',
    (encoder) => encoder.size(2, 1).rule().line('a b c'),
    '1d ! 10 - - - - 0a a 20 b 0a c 0a',
  ],
  ['sizes that no printer has', (encoder) => encoder.size(0, 9), '1d ! 07'],
  ['signs beyond ASCII', (encoder) => encoder.text('Caffè 3€ 🌶…'), 'C a f f e 20 3 E U R 20 ? . . .'],
  [
    'letters of other languages',
    (encoder) => encoder.text('Čevapčići te\u0300 1½'),
    'C e v a p c i c i 20 t e 20 1 20 1 / 2',
  ],
  ['carafes', (encoder) => encoder.text('Rosso ¼ ½ ¾'), 'R o s s o 20 1 / 4 20 1 / 2 20 3 / 4'],
  ['a sign that grows past the margin', (encoder) => encoder.line('Buono 3€'), 'B u o n o 0a 3 E U R 0a'],
  ['a text of two lines', (encoder) => encoder.line('a\r\nb', { indent: '-' }), 'a 0a - b 0a'],
  [
    'a QR code',
    (encoder) => encoder.qrCode('abc'),
    '1d ( k 04 00 1 A 2 00 1d ( k 03 00 1 C 06 1d ( k 03 00 1 E 1 1d ( k 06 00 1 P 0 a b c 1d ( k 03 00 1 Q 0',
  ],
])('writes %s', (_what, write, bytes) => {
  expect(written(write(createEscPosEncoder({ lineWidth: 8 })))).toBe(bytes);
});

it.each<[text: string, width: number, indent: string, lines: string[]]>([
  ['uno due tre', 7, '  ', ['uno due', '  tre']],
  ['   uno due tre', 8, '   ', ['   uno', '   due', '   tre']],
  ['abcdefghij', 4, '', ['abcd', 'efgh', 'ij']],
  ['a bcdefghi', 4, ' ', ['a', ' bcd', ' efg', ' hi']],
  ['abcdef', 2, '   ', ['ab', 'cd', 'ef']],
  [' as it is ', 10, '', [' as it is ']],
  ['', 10, '', ['']],
])('wraps "%s" at %i', (text, width, indent, lines) => {
  expect(wrapText(text, width, indent)).toEqual(lines);
});
