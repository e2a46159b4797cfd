import { expect, it } from 'vitest';
import { fitRegisterButtonContent, type ButtonRoom } from './button-content';

const SMALL: ButtonRoom = { display: 'icon_text', heightDp: 60, textLineDp: 18, hasIcon: true, hasText: true };

it.each<[string, Partial<ButtonRoom>]>([
  ['icon_text', { heightDp: null }],
  ['icon_text', { heightDp: 59.2 }],
  ['icon_text_inline', { heightDp: 59 }],
  ['icon_text_inline', { heightDp: 38 }],
  ['text', { heightDp: 37 }],
  ['icon_text_inline', { heightDp: 40, textLineDp: 22 }],
  ['text', { heightDp: 39, textLineDp: 22 }],
  ['text', { hasIcon: false }],
  ['icon', { display: 'icon', heightDp: 20 }],
])('shows "%s" with %o', (content, room) => {
  expect(fitRegisterButtonContent({ ...SMALL, ...room })).toBe(content);
});
