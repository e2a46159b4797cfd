import { execFileSync } from 'node:child_process';
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';

const project = mkdtempSync(join(tmpdir(), 'android-'));
let manifest: string;
beforeAll(() => {
  for (const file of ['app.json', 'package.json', 'dev/android']) {
    cpSync(file, join(project, file), { recursive: true });
  }
  symlinkSync(resolve('node_modules'), join(project, 'node_modules'));
  const cli = resolve('node_modules/expo/bin/cli');
  execFileSync(process.execPath, [cli, 'prebuild', '-p', 'android', '--no-install'], {
    cwd: project,
    env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1' },
  });
  manifest = readFileSync(join(project, 'android/app/src/main/AndroidManifest.xml'), 'utf8');
});
afterAll(() => rmSync(project, { recursive: true }));

it('lets the till reach the printers of the local network, and nobody’s cloud account reach the till', () => {
  expect(manifest).toContain('android:usesCleartextTraffic="true"');
  expect(manifest).toContain('android:allowBackup="false"');
});

it('lets the till ask for all that it uses', () => {
  const permissions = Array.from(
    manifest.matchAll(/<uses-permission android:name="android\.permission\.(\w+)"/g),
    ([, name]) => name,
  );
  const bluetooth = ['BLUETOOTH', 'BLUETOOTH_CONNECT', 'BLUETOOTH_SCAN', 'ACCESS_COARSE_LOCATION'];
  const used = [...bluetooth, 'ACCESS_FINE_LOCATION', 'CAMERA', 'NFC', 'POST_NOTIFICATIONS'];
  expect(permissions).toEqual(expect.arrayContaining(used));
});
