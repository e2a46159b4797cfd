// Adds glyphs to the till's table; without names it only refreshes the table, which an update of the icon set asks for:
// node --import ./dev/commands/typescript-hooks.mjs dev/pieces/ui-gallery/add-icons.ts wine leaf
import { readFileSync, writeFileSync } from 'node:fs';
import { ICON_GLYPHS } from '../../../src/ui/kit/text/icon-glyphs';

const TABLE = new URL('../../../src/ui/kit/text/icon-glyphs.ts', import.meta.url);
const SET = new URL('../../../node_modules/lucide-static/font/codepoints.json', import.meta.url);

const codepoints: Record<string, number> = JSON.parse(readFileSync(SET, 'utf8'));
const names = [...new Set([...Object.keys(ICON_GLYPHS), ...process.argv.slice(2)])].sort();
const unknown = names.filter((name) => !(name in codepoints));
if (unknown.length > 0) {
  console.error(`The icon set has no ${unknown.join(', ')}: look for a name at https://lucide.dev/icons`);
  process.exit(1);
}

const rows = names.map((name) => {
  const key = name.includes('-') ? `'${name}'` : name;
  return `  ${key}: '\\u${codepoints[name]!.toString(16)}',\n`;
});
writeFileSync(
  TABLE,
  `// Written by dev/pieces/ui-gallery/add-icons.ts.
export const ICON_GLYPHS = {
${rows.join('')}} as const;

export type IconName = keyof typeof ICON_GLYPHS;
`,
);
