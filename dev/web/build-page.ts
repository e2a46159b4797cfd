import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { CLIENT_ID, CLOUD_PATHS } from '../cloud/addresses';

const SOURCES = ['src', 'public', 'index.ts', 'app.json', 'metro.config.cjs', 'package-lock.json'];

/** The page talks to the cloud at whatever address it was opened from. */
const SETTINGS = {
  EXPO_PUBLIC_API_URL: CLOUD_PATHS.graphql,
  EXPO_PUBLIC_ASSETS_URL: CLOUD_PATHS.assets,
  EXPO_PUBLIC_SIGN_IN_URL: CLOUD_PATHS.signIn,
  EXPO_PUBLIC_COGNITO_POS_CLIENT_ID: CLIENT_ID,
};

const newest = (path: string): number => {
  const stat = statSync(path);
  return stat.isDirectory() ? Math.max(0, ...readdirSync(path).map((name) => newest(join(path, name)))) : stat.mtimeMs;
};

/** Bundles the till for the browser unless the bundle is newer than every source; answers its folder. */
export function buildPage(): string {
  const page = join('dist', 'web', 'index.html');
  if (!existsSync(page) || statSync(page).mtimeMs < Math.max(...SOURCES.map(newest))) {
    execFileSync(process.execPath, ['dev/commands/bundle.mjs', 'web'], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, ...SETTINGS },
    });
  }
  return join(process.cwd(), 'dist', 'web');
}
