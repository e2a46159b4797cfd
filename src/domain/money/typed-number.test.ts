import { expect, test } from 'vitest';
import { parseAmountToCents, parsePositiveInt } from './typed-number';

test.each([
  ['12,50', 1250],
  ['12.5', 1250],
  ['12,', 1200],
  [',5', 50],
  [' 1 000 ', 100000],
  ['90071992547409,91', Number.MAX_SAFE_INTEGER],
])('%s is read as %i cents', (text, cents) => {
  expect(parseAmountToCents(text)).toEqual({ ok: true, cents });
});

test.each(['', ',', '0,00', '1.234', '1.234,56', '12,345', '-5', '1e3', '٣', '90071992547409,92'])(
  '"%s" is no amount',
  (text) => expect(parseAmountToCents(text)).toEqual({ ok: false, rule: 'invalid_amount' }),
);

test('an amount may reach its maximum but not pass it', () => {
  expect(parseAmountToCents('30,00', 3000)).toEqual({ ok: true, cents: 3000 });
  expect(parseAmountToCents('30,01', 3000)).toEqual({ ok: false, rule: 'amount_exceeds_residual' });
});

test('counts are whole and above 0', () => {
  expect(parsePositiveInt(' 007 ')).toEqual({ ok: true, value: 7 });
  for (const text of ['', '0', '1 0', '+5', '2.5', '9007199254740992']) expect(parsePositiveInt(text).ok).toBe(false);
});
