// Makes the till's bundles without the internet: `bundle.mjs web`, `bundle.mjs android`, or both. `bundle.mjs pieces` makes
// the page that shows parts of the till by themselves.
import { spawnSync } from 'node:child_process';
import { resolve } from 'node:path';
import { BACK_OFFICE_PORT, CLIENT_ID, CLOUD_PATHS } from '../cloud/addresses.ts';

// A page serves to try the till out at a desk: it talks to the cloud at whatever address it was opened from.
const PAGE_SETTINGS = {
  EXPO_PUBLIC_API_URL: CLOUD_PATHS.graphql,
  EXPO_PUBLIC_ASSETS_URL: CLOUD_PATHS.assets,
  EXPO_PUBLIC_ADMIN_URL: `:${BACK_OFFICE_PORT}`,
  EXPO_PUBLIC_SIGN_IN_URL: CLOUD_PATHS.signIn,
  EXPO_PUBLIC_COGNITO_POS_CLIENT_ID: CLIENT_ID,
};
const BUNDLES = {
  web: { project: '.', platform: 'web', settings: PAGE_SETTINGS },
  android: { project: '.', platform: 'android', settings: {} },
  pieces: { project: 'dev/pieces', platform: 'web', settings: PAGE_SETTINGS },
};

for (const name of process.argv.length > 2 ? process.argv.slice(2) : ['web', 'android']) {
  const { project, platform, settings } = BUNDLES[name];
  const quietly = { EXPO_OFFLINE: '1', CI: '1', EXPO_NO_TELEMETRY: '1', EXPO_NO_TYPESCRIPT_SETUP: '1' };
  const run = spawnSync(
    'expo',
    ['export', '-p', platform, '--output-dir', resolve(process.env.TILL_DIST ?? 'dist', name)],
    {
      cwd: project,
      stdio: 'inherit',
      shell: process.platform === 'win32',
      env: { ...process.env, ...quietly, ...settings },
    },
  );
  if (run.status !== 0) process.exit(run.status ?? 1);
}
