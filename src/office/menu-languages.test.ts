import { expect, test } from 'vitest';
import { menuLanguageLabel, offeredMenuLanguages } from './menu-languages';

test('the menu’s own language leads, and only known translations follow', () => {
  expect(offeredMenuLanguages('en', ['de', 'xx', 'en', 'it'])).toEqual(['en', 'it', 'de']);
  expect(offeredMenuLanguages('lij', ['it'])).toEqual(['lij', 'it']);
});

test('a language without a name goes by its code', () => {
  expect(['de', 'lij'].map(menuLanguageLabel)).toEqual(['Deutsch', 'lij']);
});
