import { expect, it, vi } from 'vitest';
import type { HubEntry } from '../../stack/hub-entry';
import { closeIfServerIssued } from './issued-in-cloud';
import {
  answerBlocker,
  answerToFiscalNumbers,
  defaultFiscalDate,
  fiscalCodeText,
  isPlausibleFiscalDate,
  prefillCodeDigits,
} from './typed-numbers';

const TYPED = { codeDigits: '00120034', dateDigits: '29022024', serial: ' 99mey 012345 ' };

it.each([
  [{ codeDigits: '0012003', dateDigits: '' }, /^Scrivi le 8 cifre/],
  [{ dateDigits: '29022023' }, /^La data/],
  [{ serial: '  ' }, /^Scrivi la matricola/],
])('says what is missing: %o', (typed, words) => {
  const answer = { ...TYPED, ...typed };
  expect(answerBlocker(answer)).toMatch(words);
  expect(answerToFiscalNumbers(answer, null)).toBeNull();
});

it.each([
  [null, { zRepNumber: '0012', fiscalNumber: '0034' }],
  [
    { zRepNumber: '11', fiscalNumber: '0102' },
    { zRepNumber: '12', fiscalNumber: '0034' },
  ],
])('writes the numbers as the printer does: %o', (sample, numbers) => {
  const rest = { fiscalDate: '29022024', printerSerialNumber: '99MEY012345' };
  expect(answerToFiscalNumbers(TYPED, sample)).toEqual({ ...numbers, ...rest });
});

it('helps to type them', () => {
  expect(['123', '1234', '12345'].map(fiscalCodeText)).toEqual(['123', '1234-', '1234-5']);
  expect(['7', '10007'].map((zRepNumber) => prefillCodeDigits({ zRepNumber, fiscalNumber: '1' }))).toEqual([
    '0007',
    '',
  ]);
  expect(defaultFiscalDate('2025-03-01T23:30:00Z', 'Europe/Rome')).toBe('02032025');
  expect(['31121999', '01132025', '3112202'].map(isPlausibleFiscalDate)).toEqual([false, false, false]);
});

it('closes what the cloud has already, unless somebody was faster', async () => {
  const sale = { id: 'p1', kind: 'receipt', subjectId: 'p1' } as HubEntry;
  let open = [sale, { ...sale, id: 'p1_void', kind: 'void' } as HubEntry];
  const markRecordedOnServer = vi.fn<() => void>();
  const issued = { kind: 'sale', status: 'issued', fiscalNumber: '34', zRepNumber: '12' } as const;
  const query = async () => [{ ...issued, fiscalDate: null, printerSerial: null }];
  const close = (entryId: string) =>
    closeIfServerIssued({ entryId, query, ledger: { needsCheck: () => open, markRecordedOnServer } });

  expect(await close('p1_void')).toBeNull();
  const late = close('p1');
  open = [];
  expect(await late).toBeNull();
  expect(markRecordedOnServer).not.toHaveBeenCalled();
  open = [sale];
  expect(await close('p1')).toMatchObject({ code: '0012-0034' });
  expect(markRecordedOnServer).toHaveBeenCalledWith('p1', { fiscalNumber: '34', zRepNumber: '12' });
});
