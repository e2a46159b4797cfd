import { execFileSync, spawnSync } from 'node:child_process';
import { cpSync, globSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';

const SETTINGS = {
  BUILD_NUMBER: '42',
  GOOGLE_MAPS_KEY: 'chiave-della-mappa',
  UPDATES_URL: 'https://aggiornamenti.esempio.it',
  UPDATES_CERTIFICATE: 'certificate.pem',
};

const PACKAGES = globSync('node_modules/{*,@*/*}/android/build.gradle{,.kts}').map(dirname);
const sourcesIn = (folder: string, endings = 'java,kt') =>
  globSync(`${folder}/**/*.{${endings}}`)
    .filter((path) => !/\/src\/(test|androidTest)\//.test(path))
    .map((path) => readFileSync(path, 'utf8'));

const project = mkdtempSync(join(tmpdir(), 'android-'));
const read = (path: string) => readFileSync(join(project, 'android/app', path), 'utf8');
let manifest: string;
beforeAll(() => {
  for (const file of ['app.json', 'app.config.cjs', 'package.json', 'dev/android', 'dev/commands', 'src/assets']) {
    cpSync(file, join(project, file), { recursive: true });
  }
  symlinkSync(resolve('node_modules'), join(project, 'node_modules'));
  writeFileSync(join(project, SETTINGS.UPDATES_CERTIFICATE), 'di chi pubblica');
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

it('is offered to tills without a camera, a position or a radio', () => {
  const features = Array.from(manifest.matchAll(/<uses-feature android:name="android\.hardware\.([\w.]+)" (.*?)\/>/g));
  expect(features.map(([, name]) => name)).toEqual(expect.arrayContaining(['camera', 'location.gps', 'bluetooth']));
  expect(new Set(features.map(([, , need]) => need))).toEqual(new Set(['android:required="false"']));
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
  expect(read('proguard-rules.pro')).toMatch(/-keep class (\S+) \{ \*; \}\n-dontwarn \1\n/);
  expect(read('src/main/java/com/brimel/pos/MainApplication.kt')).toContain('add(com.brimel.pos.TillPackage())');
});

it('has every native module that the app calls', () => {
  const asked = sourcesIn('src', 'ts,tsx').flatMap((source) =>
    Array.from(source.matchAll(/\bNativeModules\.(\w+)/g), ([, name]) => name!),
  );
  const native = ['dev/android/native', ...PACKAGES].flatMap((folder) => sourcesIn(folder));
  expect(asked).toContain('Sockets');
  expect(asked.filter((name) => !native.some((source) => source.includes(`"${name}"`)))).toEqual([]);
});

it('makes a BuildConfig for every package that reads its own', () => {
  const ofAll = readFileSync(join(project, 'android/build.gradle'), 'utf8');
  const isMade = (folder: string) =>
    [ofAll, ...sourcesIn(folder, 'gradle,gradle.kts')].some((build) =>
      /buildConfig\s*=?\s*true|apply.*com\.facebook\.react['"]/.test(build),
    );
  const readsOwn = (source: string) =>
    /^[^/\n]*\bBuildConfig\./m.test(source) && !source.includes('import com.facebook.react.BuildConfig');
  expect(PACKAGES.filter((folder) => !isMade(folder) && sourcesIn(folder).some(readsOwn))).toEqual([]);
});

it('has every class of React Native that a package imports', () => {
  const offered = sourcesIn('node_modules/react-native/ReactAndroid').flatMap((source) =>
    Array.from(
      source.matchAll(/\b(?:class|interface|object|typealias) (\w+)/g),
      ([, name]) => `${/^package ([\w.]+)/m.exec(source)?.[1]}.${name}`,
    ),
  );
  const imported = PACKAGES.flatMap((folder) => sourcesIn(folder)).flatMap((source) =>
    Array.from(
      source.matchAll(/^import (?:static )?(com\.facebook\.react\.(?:[a-z\d]+\.)*[A-Z]\w*)/gm),
      ([, name]) => name!,
    ),
  );
  // What the build itself makes is in no source.
  const unknown = new Set(imported.filter((name) => !/\.(viewmanagers\.\w+|R|BuildConfig)$/.test(name)));
  expect(unknown.size).toBeGreaterThan(100);
  expect([...unknown].filter((name) => !offered.includes(name))).toEqual([]);
});

it('takes newer scripts only from who signs them', () => {
  expect(manifest).toContain('expo.modules.updates.EXPO_UPDATE_URL');
  expect(manifest).toContain('expo.modules.updates.CODE_SIGNING_CERTIFICATE" android:value="di chi pubblica"');
});

const WHOLE = {
  ...SETTINGS,
  EXPO_PUBLIC_CLOUD_DOMAIN: 'cloud.it',
  EXPO_PUBLIC_CLOUD_STAGE: 'prod',
  EXPO_PUBLIC_COGNITO_POS_CLIENT_ID: 'cassa',
  SIGNING_KEY_FILE: 'package.json',
  SIGNING_KEY_ALIAS: 'till',
  SIGNING_KEY_PASSWORD: 'segreta',
};
it.each([
  [{ SIGNING_KEY_ALIAS: '', SIGNING_KEY_PASSWORD: '' }, /manca ancora: SIGNING_KEY_ALIAS, SIGNING_KEY_PASSWORD\.$/],
  [{ UPDATES_CERTIFICATE: '' }, /manca ancora: UPDATES_CERTIFICATE\.$/],
  [{ UPDATES_CERTIFICATE: 'altrove.pem' }, /^Il certificato .* non è in .*altrove\.pem\.$/],
  [{ BUILD_NUMBER: 'abc' }, /BUILD_NUMBER è «abc», ma deve/],
  [{ BUILD_NUMBER: '0' }, /BUILD_NUMBER è «0», ma deve/],
  [{ EXPO_PUBLIC_CLOUD_DOMAIN: 'https://cloud.it' }, /CLOUD_DOMAIN è «https:\/\/cloud.it», ma deve/],
  [{ EXPO_PUBLIC_CLOUD_STAGE: 'production' }, /CLOUD_STAGE è «production», ma deve/],
])('makes no version for others with %j, and says so in a sentence', (changes, sentence) => {
  const { status, stderr } = spawnSync(process.execPath, ['dev/commands/release.mjs'], {
    cwd: project,
    env: { ...process.env, ...WHOLE, ...changes },
    encoding: 'utf8',
  });
  expect([status, stderr.trim().split('\n')]).toEqual([1, [expect.stringMatching(sentence)]]);
});
