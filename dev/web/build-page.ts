import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join, resolve } from 'node:path';

/** Another one for each who tries things out in the same tree. */
const DIST = resolve(process.env.TILL_DIST ?? 'dist');

const SOURCES = ['src', 'public', 'index.ts', 'app.json', 'app.config.cjs', 'metro.config.cjs', 'package-lock.json'];

const newest = (path: string): number => {
  const stat = statSync(path);
  return stat.isDirectory() ? Math.max(0, ...readdirSync(path).map((name) => newest(join(path, name)))) : stat.mtimeMs;
};

/** Bundles the till, or pieces of it, for the browser unless that is newer than every source; answers the folder. */
export function buildPage(name: 'web' | 'pieces' = 'web'): string {
  const page = join(DIST, name, 'index.html');
  const sources = name === 'web' ? SOURCES : [...SOURCES, 'dev'];
  if (!existsSync(page) || statSync(page).mtimeMs < Math.max(...sources.map(newest))) {
    execFileSync(process.execPath, ['dev/commands/bundle.mjs', name], { stdio: ['ignore', 'ignore', 'inherit'] });
  }
  return join(DIST, name);
}
