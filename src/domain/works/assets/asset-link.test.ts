import { expect, test } from 'vitest';
import { shortLinkCodeFromUrl } from './asset-link';

test.each([
  [' https://ufficio.test/r/AbC123 ', 'abc123'],
  ['http://altrove.test:8080//AbC123/?da=etichetta#x', 'abc123'],
  ['https://ufficio.test/r/ab', null],
  ['https://ufficio.test/x/abc123', null],
  ['https://ufficio.test/R/abc123', null],
  ['https://ufficio.test/r/abc-123', null],
  ['https://ufficio.test/r/abc%31', null],
  ['https://ufficio.test/', null],
  ['ftp://ufficio.test/abc123', null],
  ['WC-012', null],
])('the label "%s" carries the code %s', (text, code) => {
  expect(shortLinkCodeFromUrl(text)).toBe(code);
});
