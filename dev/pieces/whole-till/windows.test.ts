import { existsSync, globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { ASKED } from './asked';
import { WINDOWS } from './windows';

/** The kit only draws them. */
const IN_KIT = 'src/ui/';

it('says of every window how nobody answers for what they have not seen', () => {
  const opening = globSync('src/**/*.tsx')
    .filter((file) => !file.startsWith(IN_KIT) && /<(PosDialog|PosModal|Popover)\b/.test(readFileSync(file, 'utf8')))
    .toSorted();
  expect(opening).toEqual(Object.keys(WINDOWS).toSorted());

  const asked = Object.keys(WINDOWS).filter((file) => WINDOWS[file] === 'ASKED');
  expect(asked.toSorted()).toEqual(ASKED.map((one) => one.window).toSorted());
  const tests = Object.values(WINDOWS).filter((proof) => proof.endsWith('.test.ts'));
  expect(tests.filter((file) => !existsSync(file))).toEqual([]);
});
