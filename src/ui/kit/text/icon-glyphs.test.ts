import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { ICON_GLYPHS } from './icon-glyphs';

test('every glyph stands where the installed font has it', () => {
  const font: Record<string, number> = JSON.parse(
    readFileSync('node_modules/lucide-static/font/codepoints.json', 'utf8'),
  );
  const drawn = Object.entries(ICON_GLYPHS).map(([name, glyph]) => [name, glyph.codePointAt(0)]);
  expect(drawn).toEqual(Object.keys(ICON_GLYPHS).map((name) => [name, font[name]]));
});
