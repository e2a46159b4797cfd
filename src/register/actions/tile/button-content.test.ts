import { expect, it } from 'vitest';
import { fitRegisterButton, fitRegisterButtonContent, type ButtonRoom } from './button-content';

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

it.each([
  { widthDp: 150, shown: 'icon_text_inline 20' },
  { widthDp: 80, shown: 'icon_text_inline 13' },
  { widthDp: 60, shown: 'text 14' },
  { widthDp: 40, shown: 'icon 20' },
])('cuts no label that has $widthDp dp', ({ widthDp, shown }) => {
  const button = { display: 'icon_text', hasIcon: true, label: 'Contanti', labelSize: 20 } as const;
  const { content, labelSize } = fitRegisterButton({ ...button, room: { widthDp, heightDp: 53 } });
  expect(`${content} ${Math.floor(labelSize)}`).toBe(shown);
});
