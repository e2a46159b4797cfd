import { createElement } from 'react';
import { expect, test } from 'vitest';
import { dialogButtonsLayout } from './dialog-buttons';

const button = (label: string) => createElement('button', { key: label, label } as object);
const short = button('Elimina');
const long = button('Riapri come nuovo ordine');

test.each([
  ['a tablet has the width', false, long, true, 'sideBySide'],
  ['a short action shares its row with the way out', true, short, true, 'split'],
  ['a long label would be cut in half a row', true, long, true, 'stacked'],
  ['so would any of several', true, [short, button('Ristampa')], true, 'stacked'],
  ['a lone action takes the whole row', true, short, false, 'stacked'],
] as const)('%s', (_why, isPhone, actions, hasCancel, layout) => {
  expect(dialogButtonsLayout(isPhone, actions, hasCancel)).toBe(layout);
});
