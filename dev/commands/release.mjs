// Makes a version of the Android app for others to install, with the settings of release.env.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';

const SETTINGS = 'release.env';
const APP = 'android/app/build/outputs';

if (existsSync(SETTINGS)) process.loadEnvFile(SETTINGS);
const needed = Array.from(readFileSync(`dev/android/${SETTINGS}`, 'utf8').matchAll(/^\w+(?==)/gm), ([name]) => name);
const missing = needed.filter((name) => !process.env[name]);
if (missing.length > 0) stop(`Per una versione da installare in ${SETTINGS} manca ancora: ${missing.join(', ')}.`);

const key = resolve(process.env.SIGNING_KEY_FILE);
if (!existsSync(key)) stop(`La chiave di chi pubblica non è in ${key}.`);

run('expo', ['prebuild', '-p', 'android', '--clean', '--no-install']);
run(resolve('android/gradlew'), ['-p', 'android', 'app:assembleRelease', 'app:bundleRelease']);
console.log(
  `Da installare: ${APP}/apk/release/app-release.apk. Per il Play Store: ${APP}/bundle/release/app-release.aab.`,
);

function run(command, args) {
  const env = { ...process.env, CI: '1', SIGNING_KEY_FILE: key };
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32', env });
  if (status !== 0) process.exit(status ?? 1);
}

function stop(sentence) {
  console.error(sentence);
  process.exit(1);
}
