import { execFileSync } from 'node:child_process';
import { mkdirSync, readdirSync, realpathSync, rmSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';

export const CLASSES = resolve('dist/jvm');

export const javaIn = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.java'))
    .map((name) => join(folder, name));

const run = (command: string, ...args: string[]) => execFileSync(command, args, { stdio: 'inherit' });

/** Compiles all native code of the till's own for this machine, with what Android's oldest version understands. */
export default function compile(): void {
  rmSync(CLASSES, { recursive: true, force: true });
  mkdirSync(CLASSES, { recursive: true });
  const sources = [...javaIn('dev/android/native'), ...javaIn('dev/android/jvm/stubs')];
  run('javac', '--release', '8', '-Xlint:-options', '-d', CLASSES, ...sources);
  run('javac', '-cp', CLASSES, '-d', CLASSES, 'dev/android/jvm/NativeSide.java');

  const jdk = dirname(dirname(realpathSync(execFileSync('which', ['javac'], { encoding: 'utf8' }).trim())));
  const headers = [`-I${jdk}/include`, `-I${jdk}/include/linux`];
  const library = ['-shared', '-fPIC', '-o', join(CLASSES, 'libserial.so'), 'dev/android/native/serial.c'];
  run('gcc', '-Wall', ...headers, ...library);
}
