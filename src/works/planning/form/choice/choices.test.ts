import { expect, it } from 'vitest';
import { countryChoices, provinceChoices, provinceLabel } from './places';
import { searchChoices } from './search-choices';

it('lists Italy before the other countries, which follow by name', () => {
  const labels = countryChoices().map(({ label }) => label);
  expect(labels.slice(0, 3)).toEqual(['Italia', 'Afghanistan', 'Albania']);
  expect(new Set(labels).size).toBe(labels.length);
});

it('finds a province by its code or by its name', () => {
  const found = (search: string) => searchChoices(provinceChoices(), search).map(({ key }) => key);
  expect(found(' mi ')).toEqual(expect.arrayContaining(['MI', 'RN']));
  expect(found('genova')).toEqual(['GE']);
  expect(found('  ')).toHaveLength(provinceChoices().length);
  expect([provinceLabel('GE'), provinceLabel('ZZ')]).toEqual(['GE – Genova', 'ZZ']);
});
