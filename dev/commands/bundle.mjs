// Makes the till's bundles without the internet: `bundle.mjs web`, `bundle.mjs android`, or both.
import { spawnSync } from 'node:child_process';
import { CLIENT_ID, CLOUD_PATHS } from '../cloud/addresses.ts';

// The page serves to try the till out at a desk: it talks to the cloud at whatever address it was opened from.
const SETTINGS = {
  web: {
    EXPO_PUBLIC_API_URL: CLOUD_PATHS.graphql,
    EXPO_PUBLIC_ASSETS_URL: CLOUD_PATHS.assets,
    EXPO_PUBLIC_SIGN_IN_URL: CLOUD_PATHS.signIn,
    EXPO_PUBLIC_COGNITO_POS_CLIENT_ID: CLIENT_ID,
  },
  android: {},
};

for (const platform of process.argv.length > 2 ? process.argv.slice(2) : Object.keys(SETTINGS)) {
  const run = spawnSync('expo', ['export', '-p', platform, '--output-dir', `dist/${platform}`], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, EXPO_OFFLINE: '1', CI: '1', EXPO_NO_TELEMETRY: '1', ...SETTINGS[platform] },
  });
  if (run.status !== 0) process.exit(run.status ?? 1);
}
