import { expect, it } from 'vitest';
import { decodeEscPos } from './decode-escpos';
import { drawSheet } from './draw-sheet';

const bytesOf = (...parts: (string | number[])[]) =>
  Uint8Array.from(parts.flatMap((part) => (typeof part === 'string' ? [...Buffer.from(part, 'latin1')] : part)));

it('shows the sheets as they lie on the counter', () => {
  const reset = [0x1b, 0x40];
  const center = [0x1b, 0x61, 1];
  const big = [0x1d, 0x21, 0x11];
  const cut = [0x1d, 0x56, 1];
  const qr = [0x1d, 0x28, 0x6b, 6, 0, 0x31, 0x50, 0x30, 0x61, 0x62, 0x63, 0x1d, 0x28, 0x6b, 3, 0, 0x31, 0x51, 0x30];
  const sheets = decodeEscPos(
    bytesOf(reset, center, big, 'Bar\n', reset, '2 Caffè lungo\n', cut, [0x1b, 0x70, 0, 25, 250], center, qr, '\n'),
  );
  expect(sheets.map((sheet) => drawSheet(sheet, 12))).toEqual([
    ['   B a r    ', '2 Caff▒ lung', 'o           '],
    ['  [QR abc]  '],
  ]);
  expect(sheets.map(({ drawerOpened }) => drawerOpened)).toEqual([false, true]);
});
