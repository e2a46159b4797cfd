import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { CLASSES, javaIn } from './compile';

/** Each class of React Native with the methods that it has, as "name descriptor". */
const api = new Map(
  Array.from(
    readFileSync('node_modules/react-native/ReactAndroid/api/ReactAndroid.api', 'utf8').matchAll(
      /^public [^\n]*?class (\S+)[^\n]*\{\n(.*?)^\}/gms,
    ),
    ([, name, body]) => [
      name!,
      new Set(Array.from(body!.matchAll(/fun (\S+) (\S+)$/gm), ([, method, types]) => `${method} ${types}`)),
    ],
  ),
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
