// Makes the till's bundles without the internet: `bundle.mjs web`, `bundle.mjs android`, or both.
import { spawnSync } from 'node:child_process';

const platforms = process.argv.length > 2 ? process.argv.slice(2) : ['web', 'android'];
for (const platform of platforms) {
  const run = spawnSync('expo', ['export', '-p', platform, '--output-dir', `dist/${platform}`], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, EXPO_OFFLINE: '1', CI: '1', EXPO_NO_TELEMETRY: '1' },
  });
  if (run.status !== 0) process.exit(run.status ?? 1);
}
