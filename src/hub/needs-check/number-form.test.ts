import { expect, it } from 'vitest';
import { fiscalCodeText } from '../../print/receipts/paper-check/typed-numbers';
import { afterKey, openForm, prefilledLength, withPrinter } from './number-form';

const COUNTER = {
  id: 'rt',
  name: 'Banco',
  printerSerial: '99MEY010001',
  sample: { zRepNumber: '37', fiscalNumber: '11' },
};
const NEW = { id: 'new', name: 'Nuova', printerSerial: '', sample: null };
const OPEN = openForm({ printers: [NEW, COUNTER], printerId: 'rt', dateDigits: '07032026' });

const type = (keys: string, form = OPEN) =>
  [...keys].reduce((typed, key) => afterKey(typed, key === '<' ? 'backspace' : key), form);

it.each([
  ['', '0037-'],
  ['0012', '0037-0012'],
  ['00120', '0037-0012'],
  ['00370012', '0037-0012'],
  ['0037', '0037-0037'],
  ['0037<', '0037-003'],
  ['<80012', '0038-0012'],
])('reads %j as %s', (keys, shown) => {
  expect(fiscalCodeText(type(keys).codeDigits)).toBe(shown);
});

it('forgets what was typed for another printer, and what it knew of it', () => {
  expect(withPrinter(type('0012'), NEW)).toMatchObject({ codeDigits: '', serial: '', printerId: 'new' });
  expect([type('0012'), type('<8')].map(prefilledLength)).toEqual([5, 0]);
  expect(type('9', { ...OPEN, field: 'date' })).toEqual({ ...OPEN, field: 'date' });
});
