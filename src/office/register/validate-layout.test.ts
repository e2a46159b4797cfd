import { expect, test } from 'vitest';
import { validateRegisterLayout, validateRegisterLayoutJson } from './validate-layout';

const menu = { type: 'menu', x: 0, y: 0, w: 6, h: 12 };
const lines = { type: 'lines', x: 6, y: 0, w: 6, h: 6 };
const total = { type: 'total', x: 6, y: 6, w: 6, h: 1 };
const pieces = [menu, lines, total];
const button = (id: string, x: number, options: object = {}) => ({
  type: 'button',
  id,
  x,
  y: 11,
  w: 1,
  h: 1,
  ...options,
});
const nested = (depth: number): object =>
  depth === 0
    ? { type: 'table', x: 0, y: 0, w: 12, h: 1 }
    : { type: 'container', x: 0, y: 0, w: 12, h: 1, children: [nested(depth - 1)] };

/** Issues or warnings as "code path". */
function check(children: unknown, rest: object = {}) {
  const result = validateRegisterLayout({ version: 2, root: { children }, ...rest });
  return (result.ok ? result.warnings : result.issues).map(({ code, path }) => [code, ...path].join(' '));
}

test('a layout of columns is as good as one on the grid', () => {
  const columns = [
    [{ type: 'menu' }],
    [{ type: 'order' }],
    [{ type: 'keypad' }, { type: 'buttons', buttons: [{ id: 'cash' }, { id: 'card' }] }],
  ].map((elements) => ({ elements }));
  expect(validateRegisterLayout({ columns })).toEqual({ ok: true, warnings: [] });
});

test.each<[string, unknown, string[]]>([
  ['bare pieces', pieces, ['no_payment_button', 'no_table root', 'no_send root']],
  ['nothing', [], ['empty_container root', 'menu_count root', 'lines_count root', 'total_count root']],
  ['a narrow menu', [{ ...menu, w: 2 }, lines, total], ['too_small root children 0']],
  [
    'an overlap, which hides what is too small',
    [{ ...menu, w: 2 }, lines, { ...total, y: 5 }],
    ['overlap root children 2'],
  ],
  ['a button past the grid', [...pieces, button('cash', 12)], ['out_of_bounds root children 3']],
  [
    'five containers in each other',
    [...pieces, { ...nested(5), y: 7, x: 6, w: 6 }],
    ['too_deep root children 3 children 0 children 0 children 0 children 0'],
  ],
  [
    'faulty buttons',
    [...pieces, button('cash', 6), button('cash', 7, { label: '' }), button('mode_discount', 8), button('tip', 9)],
    ['bad_label root children 4 label', 'duplicate_button root children 4', 'mode_without_keypad root children 5'],
  ],
])('%s', (_, children, expected) => {
  expect(check(children)).toEqual(expected);
});

test('a phone layout is checked by its own rules', () => {
  const order = { type: 'order' };
  const cash = { type: 'buttons', buttons: [{ id: 'cash' }] };
  const tab = (...elements: object[]) => ({ label: 'Menu', elements });
  const narrow = (top: object[], ...tabs: object[]) =>
    check([...pieces, button('cash', 6)], { narrow: { top: { elements: top }, tabs } });

  expect(narrow([order, cash], tab({ type: 'menu' }))).toEqual(['no_table root', 'no_send root']);
  expect(narrow([order, { type: 'menu' }])).toEqual([
    'narrow_top narrow top',
    'narrow_tabs_count narrow tabs',
    'narrow_menu_count narrow tabs',
  ]);
  expect(
    narrow([order, cash], tab({ type: 'menu' }, order), { elements: [cash, { type: 'buttons' }] }, tab(), tab(), tab()),
  ).toEqual([
    'narrow_tabs_count narrow tabs',
    'narrow_tab_label narrow tabs 1 label',
    'empty_buttons narrow tabs 1 elements 1',
    'order_count narrow tabs 0 elements 1',
    'narrow_duplicate_button narrow tabs 1 elements 0 buttons 0',
  ]);
});

test.each([
  ['è'.repeat(16_385), 'too_large', []],
  ['{', 'invalid_json', []],
  ['[]', 'not_an_object', []],
  ['{"version":"2"}', 'bad_version', ['version']],
])('a text is refused as a whole', (text, code, path) => {
  expect(validateRegisterLayoutJson(text)).toEqual({ ok: false, issues: [{ code, path }] });
});
