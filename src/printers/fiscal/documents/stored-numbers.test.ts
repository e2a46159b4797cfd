import { expect, it } from 'vitest';
import { toFiscalDateDigits } from './fiscal-date';
import { parseVatMappingJson } from './vat-mapping';
import { voidRefOf } from './void-ref';

it.each([
  ['2026-3-5T10:00', '05032026'],
  ['5 / 3 / 26', '05032026'],
  ['emesso il 05.03.2026', '05032026'],
  ['050326', '05032026'],
  ['05032026', '05032026'],
  ['31/13/2026', undefined],
  ['1/1/1999', undefined],
  ['ieri', undefined],
])('the date "%s" is %s', (text, digits) => {
  expect(toFiscalDateDigits(text)).toBe(digits);
});

it('names a receipt to void only with all its numbers in order', () => {
  const stored = { fiscalNumber: '42', zRepNumber: ' 7 ', fiscalDate: '2026-03-05', printerSerial: ' 99MEY ' };
  expect(voidRefOf(stored)).toEqual({
    fiscalNumber: '0042',
    zRepNumber: '0007',
    fiscalDate: '05032026',
    printerSerialNumber: '99MEY',
  });
  const wrong = [{ fiscalNumber: '12345' }, { zRepNumber: null }, { fiscalDate: 'ieri' }, { printerSerial: '99 MEY' }];
  expect(wrong.map((change) => voidRefOf({ ...stored, ...change }))).toEqual([null, null, null, null]);
});

it.each([
  [
    '{"2200":1,"1000":2}',
    [
      [2200, 1],
      [1000, 2],
    ],
  ],
  ['{}', []],
  ['{"2200":"1"}', null],
  ['{"-1":1}', null],
  ['[1]', null],
  ['null', null],
  ['2200=1', null],
])('the VAT mapping %s reads as %j', (json, entries) => {
  expect(parseVatMappingJson(json)).toEqual(entries && new Map(entries as [number, number][]));
});
