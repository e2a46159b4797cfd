import { execFileSync, spawnSync } from 'node:child_process';
import { cpSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';

const SETTINGS = { BUILD_NUMBER: '42', GOOGLE_MAPS_KEY: 'chiave-della-mappa' };

const project = mkdtempSync(join(tmpdir(), 'android-'));
const read = (path: string) => readFileSync(join(project, 'android/app', path), 'utf8');
let manifest: string;
beforeAll(() => {
  for (const file of ['app.json', 'app.config.cjs', 'package.json', 'dev/android', 'dev/commands', 'src/assets']) {
    cpSync(file, join(project, file), { recursive: true });
  }
  symlinkSync(resolve('node_modules'), join(project, 'node_modules'));
  const cli = resolve('node_modules/expo/bin/cli');
  execFileSync(process.execPath, [cli, 'prebuild', '-p', 'android', '--no-install'], {
    cwd: project,
    env: { ...process.env, ...SETTINGS, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', CI: '1' },
  });
  manifest = read('src/main/AndroidManifest.xml');
});
afterAll(() => rmSync(project, { recursive: true }));

it('lets the till ask for all that it uses, and for nothing else', () => {
  const permissions = Array.from(manifest.matchAll(/<uses-permission android:name="android\.permission\.(\w+)"\/>/g));
  const inside = ['ACCESS_NETWORK_STATE', 'CHANGE_WIFI_MULTICAST_STATE', 'INTERNET', 'NFC', 'VIBRATE'];
  const bluetooth = ['BLUETOOTH', 'BLUETOOTH_CONNECT', 'BLUETOOTH_SCAN'];
  const asked = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION', 'CAMERA', 'POST_NOTIFICATIONS'];
  expect(permissions.map(([, name]) => name).sort()).toEqual([...inside, ...bluetooth, ...asked].sort());
  for (const unused of ['RECORD_AUDIO', 'SYSTEM_ALERT_WINDOW']) {
    expect(manifest).toContain(`android.permission.${unused}" tools:node="remove"`);
  }
});

it('reaches printers without asking anybody', () => {
  // From 37 on Android lets an app into the local network only if its user says so: the till would have to ask.
  const versions = readFileSync('node_modules/react-native/gradle/libs.versions.toml', 'utf8');
  expect(Number(/^targetSdk = "(\d+)"/m.exec(versions)?.[1])).toBeLessThan(37);
});

it('keeps the guests’ data on the till', () => {
  expect(manifest).toContain('android:allowBackup="false"');
  expect(manifest).toContain('android:dataExtractionRules="@xml/nothing_leaves"');
  const [, transfer = ''] = read('src/main/res/xml/nothing_leaves.xml').split('<device-transfer>');
  expect(transfer).toContain('<exclude domain="database" path="."/>');
  expect(manifest).not.toContain('usesCleartextTraffic');
});

it('builds what the settings of a version say, signed by its publisher', () => {
  const build = read('build.gradle');
  expect(build).toContain('versionCode 42');
  expect(/buildTypes \{.*?release \{.*?signingConfig (\S+)/s.exec(build)?.[1]).toBe('signingConfigs.release');
  expect(build).toContain('path "src/main/jni/CMakeLists.txt"');
  expect(manifest).toContain('android:name="com.google.android.geo.API_KEY" android:value="chiave-della-mappa"');
  expect(read('src/main/java/com/brimel/pos/MainApplication.kt')).toContain('add(com.brimel.pos.TillPackage())');
});

it('has every native module that the app calls', () => {
  const sourcesIn = (folder: string, ending: RegExp) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => ending.test(name))
      .map((name) => readFileSync(join(folder, name), 'utf8'));
  const asked = sourcesIn('src', /\.tsx?$/).flatMap((source) =>
    Array.from(source.matchAll(/\bNativeModules\.(\w+)/g), ([, name]) => name!),
  );
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: object };
  const packages = Object.keys(dependencies).map((name) => `node_modules/${name}/android/src/main`);
  const native = ['dev/android/native', ...packages.filter(existsSync)].flatMap((at) => sourcesIn(at, /\.(java|kt)$/));
  expect(asked).toContain('Sockets');
  expect(asked.filter((name) => !native.some((source) => source.includes(`"${name}"`)))).toEqual([]);
});

it('makes no version for others without its settings, and says which are missing', () => {
  const { status, stderr } = spawnSync(process.execPath, ['dev/commands/release.mjs'], {
    cwd: project,
    env: { ...process.env, ...SETTINGS, EXPO_PUBLIC_CLOUD_DOMAIN: 'cloud.it' },
    encoding: 'utf8',
  });
  expect([status, stderr.trim().split('\n')]).toEqual([
    1,
    [expect.stringMatching(/^Per una versione .* SIGNING_KEY_FILE, SIGNING_KEY_ALIAS, SIGNING_KEY_PASSWORD\.$/)],
  ]);
  expect(stderr).not.toContain('BUILD_NUMBER');
});
