import { spawnSync } from 'node:child_process';
import { CLIENT_ID, CLOUD_PATHS } from '../cloud/addresses.ts';
const r = spawnSync('expo', ['export', '-p', 'web', '--output-dir', '/tmp/reg/page'], {
  cwd: import.meta.dirname,
  encoding: 'utf8',
  env: {
    ...process.env,
    EXPO_OFFLINE: '1',
    CI: '1',
    EXPO_NO_TELEMETRY: '1',
    EXPO_NO_TYPESCRIPT_SETUP: '1',
    EXPO_PUBLIC_API_URL: CLOUD_PATHS.graphql,
    EXPO_PUBLIC_ASSETS_URL: CLOUD_PATHS.assets,
    EXPO_PUBLIC_SIGN_IN_URL: CLOUD_PATHS.signIn,
    EXPO_PUBLIC_COGNITO_POS_CLIENT_ID: CLIENT_ID,
  },
});
console.log((r.stdout + r.stderr).split('\n').slice(-15).join('\n'));
