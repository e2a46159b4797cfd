import { expect, it } from 'vitest';
import { typedAnswer } from './checklists/answers/number-answer';
import { typedQuantity } from './quantities';
import { whichNumberText } from './typed-number';

it.each([
  ['a van’s kilometres', '84.250', ['0', '300000'], ['84250', '84.250']],
  ['kilometres of at least a thousand', '84.250', ['1000', null], '84250'],
  ['a pressure', '2.750', ['1', '3.5'], '2.750'],
  ['a number without limits', '1.250', [null, null], ['1250', '1.250']],
  ['a thousand with decimals', '1.250,5', [null, null], '1250.5'],
  ['a million', '-1.250.000', [null, null], '-1250000'],
  ['less than one', '0.250', [null, null], '0.250'],
  ['two decimals', '84.25', [null, null], '84.25'],
  ['groups that are none', '84.25.100', [null, null], null],
])('reads %s: "%s"', (_what, typed, [min, max], expected) => {
  expect(typedAnswer({ min: min!, max: max! }, typed)).toEqual(expected);
});

it.each([
  ['1.250', 'm', '1250'],
  ['1.250', 'pz', '1250'],
  ['1.250', null, '1250'],
  ['1.250', 'kg', ['1250', '1.250']],
  ['1,250', 'kg', '1.250'],
  ['0.000', 'kg', null],
])('reads the quantity "%s" of "%s" as %j', (typed, uom, expected) => {
  expect(typedQuantity(typed, uom)).toEqual(expected);
});

it('asks in numbers that can be read in one way only', () => {
  expect(whichNumberText(' 84.250', ['84250', '84.250'])).toBe('«84.250» è 84250 o 84,25?');
});
