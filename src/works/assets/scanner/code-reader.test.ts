import { expect, it } from 'vitest';
import { createCodeReader } from './code-reader';

it('takes a label once, however it is read, and nothing while it is paused', () => {
  let now = 0;
  const read = createCodeReader(['till.test'], () => now);
  const link = 'https://till.test/r/SPI001';
  expect(read(link, 'qr', true)).toBeNull();
  expect(read('https://altrove.test/', 'nfc', true)).toBeNull();
  expect(read(link, 'qr', false)).toEqual({ code: 'spi001' });
  now = 1900;
  expect(read(' spi001 ', 'manual', false)).toBeNull();
  now = 3000;
  expect(read(link, 'qr', true)).toBeNull();
  now = 3900;
  expect(read(link, 'nfc', false)).toEqual({ code: 'spi001' });
  expect(read('https://altrove.test/', 'nfc', false)).toBe('notAnAsset');
  // Whoever types a link means what they typed.
  expect(read(link, 'manual', false)).toEqual({ code: link });
});
