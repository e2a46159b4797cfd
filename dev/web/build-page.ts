import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const SOURCES = ['src', 'public', 'index.ts', 'app.json', 'metro.config.cjs', 'package-lock.json'];

const newest = (path: string): number => {
  const stat = statSync(path);
  return stat.isDirectory() ? Math.max(0, ...readdirSync(path).map((name) => newest(join(path, name)))) : stat.mtimeMs;
};

/** Bundles the till for the browser unless the bundle is newer than every source; answers its folder. */
export function buildPage(): string {
  const page = join('dist', 'web', 'index.html');
  if (!existsSync(page) || statSync(page).mtimeMs < Math.max(...SOURCES.map(newest))) {
    execFileSync(process.execPath, ['dev/commands/bundle.mjs', 'web'], { stdio: ['ignore', 'ignore', 'inherit'] });
  }
  return join(process.cwd(), 'dist', 'web');
}
