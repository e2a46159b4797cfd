import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { CLASSES, javaIn } from './compile';
import { REACT_API } from '../react-api';

/** The methods of each class, as "name descriptor". */
const api = new Map(
  REACT_API.map(({ name, members }) => [name, new Set(members.map((member) => `${member.name} ${member.type}`))]),
);

it('stands in for React Native with nothing that it hasn’t got', () => {
  const stubs = javaIn('dev/android/jvm/stubs/com').map((path) => /stubs\/(.*)\.java$/.exec(path)![1]!);
  const files = stubs.map((name) => join(CLASSES, `${name}.class`));
  const shown = execFileSync('javap', ['-s', '-protected', ...files], { encoding: 'utf8' });
  const unknown = shown
    .split('Compiled from ')
    .slice(1)
    .flatMap((text, index) => {
      const methods = Array.from(
        text.matchAll(/ (\S+)\([^\n]*;\n\s+descriptor: (\S+)/g),
        ([, method, types]) =>
          // A constructor bears the name of its class.
          `${method!.includes('.') ? '<init>' : method} ${types}`,
      );
      // Java gives one to whoever has none.
      return methods.filter((method) => method !== '<init> ()V' && !api.get(stubs[index]!)?.has(method));
    });
  expect(unknown).toEqual([]);
  expect(api.get(stubs[0]!)).toBeDefined();
});
