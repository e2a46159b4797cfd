import { expect, it } from 'vitest';
import { colors } from '../../ui/kit/theme';
import { menuTileLook } from './tile-look';

const filled = (color: string | null, given = {}) =>
  menuTileLook({ style: 'filled', color, selected: false, off: false, ...given });

it.each([
  { color: '#a33000', background: '#a33000', ink: 'onAccent' },
  { color: '#FFFFFF', background: '#FFFFFF', ink: 'default' },
  { color: null, background: colors.menuText, ink: 'onAccent' },
  { color: 'red', background: colors.menuText, ink: 'onAccent' },
  { color: '#FFFFF', background: colors.menuText, ink: 'onAccent' },
])('a tile filled with $color can be read', ({ color, background, ink }) => {
  expect(filled(color)).toMatchObject({ box: { backgroundColor: background }, ink, band: false });
});

it('a filled tile shows that it is selected, and no colour while it is off', () => {
  expect(filled('#FFFFFF', { selected: true }).box).toMatchObject({ borderColor: colors.primary });
  expect(filled('#A33000', { off: true })).toMatchObject({ box: null, ink: 'default', band: false });
});
