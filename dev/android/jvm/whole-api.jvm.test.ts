import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it } from 'vitest';
import { classFile } from './class-file';
import { CLASSES, javaIn } from './compile';
import { REACT_API } from '../react-api';

it('compiles with all that React Native offers, where one call may mean several', () => {
  const folder = mkdtempSync(join(tmpdir(), 'react-'));
  const all = new Map(REACT_API.map((one) => [one.name, one]));
  for (const one of REACT_API) {
    const file = join(folder, `${one.name}.class`);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, classFile(one, all));
  }
  // Of the stubs only Android's are left: whatever both have is React Native's own.
  const options = ['-nowarn', '-Xlint:none', '--release', '8', '-cp', `${folder}:${CLASSES}`, '-d', folder];
  const { stderr } = spawnSync('javac', [...options, ...javaIn('dev/android/native')], { encoding: 'utf8' });
  rmSync(folder, { recursive: true });
  expect(stderr.match(/^.*error: .*/gm)).toBeNull();
});
