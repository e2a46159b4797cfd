import { expect, test } from 'vitest';
import { contrastText } from './text-contrast';

test.each([
  ['#FFFFFF', '#000000'],
  ['#000000', '#FFFFFF'],
  ['#808080', '#000000'],
  ['#7F7F7F', '#FFFFFF'],
  ['#FFF', '#FFFFFF'],
])('on %s the text is %s', (background, text) => {
  expect(contrastText(background)).toBe(text);
});
