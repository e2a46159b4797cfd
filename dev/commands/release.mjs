// Makes a version of the Android app for others to install, with the settings of release.env.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';

const SETTINGS = 'release.env';
const APP = 'android/app/build/outputs';

/** What would be built for nothing, or not at all. */
const RULES = {
  EXPO_PUBLIC_CLOUD_DOMAIN: [/^[a-z\d-]+(\.[a-z\d-]+)+$/i, 'solo il nome del dominio, come «esempio.it»'],
  EXPO_PUBLIC_CLOUD_STAGE: [/^(prod|demo|dev)$/, '«prod», «demo» o «dev»'],
  // Android counts no further.
  BUILD_NUMBER: [/^(?!0)(\d{1,9}|1\d{9}|20\d{8})$/, 'un numero intero da 1 a 2099999999'],
  UPDATES_URL: [/^https:\/\/./, 'un indirizzo che comincia con «https://»'],
};
const FILES = {
  SIGNING_KEY_FILE: 'La chiave di chi pubblica',
  UPDATES_CERTIFICATE: 'Il certificato degli aggiornamenti',
};

// A variable already in the environment wins over the one in the file.
if (existsSync(SETTINGS)) process.loadEnvFile(SETTINGS);
/**
 * The names that start a line in the template are what a release needs, so a setting added there
 * becomes required here; lines that begin with # don't count.
 */
const needed = Array.from(readFileSync(`dev/android/${SETTINGS}`, 'utf8').matchAll(/^\w+(?==)/gm), ([name]) => name);
if (process.env.UPDATES_URL) needed.push('UPDATES_CERTIFICATE');
/**
 * An empty value counts as missing.
 */
const missing = needed.filter((name) => !process.env[name]);
if (missing.length > 0) stop(`Per una versione da installare in ${SETTINGS} manca ancora: ${missing.join(', ')}.`);

for (const [name, [rule, wanted]] of Object.entries(RULES)) {
  const value = process.env[name];
  // A setting that isn't required may stay unset, but one that is set has to fit: 2099999999
  // passes as a build number, 2100000000 doesn't.
  if (value && !rule.test(value)) stop(`In ${SETTINGS} ${name} è «${value}», ma deve essere ${wanted}.`);
}
for (const [name, what] of Object.entries(FILES)) {
  const path = process.env[name] && resolve(process.env[name]);
  if (path && !existsSync(path)) stop(`${what} non è in ${path}.`);
}

// Makes the android folder anew, so it has to come before Gradle, whose wrapper lives in there.
run('expo', ['prebuild', '-p', 'android', '--clean', '--no-install']);
run(resolve('android/gradlew'), ['-p', 'android', 'app:assembleRelease', 'app:bundleRelease']);
console.log(
  `Da installare: ${APP}/apk/release/app-release.apk. Per il Play Store: ${APP}/bundle/release/app-release.aab.`,
);

function run(command, args) {
  // Gradle is pointed at the android folder, where a relative path to the key could lead
  // elsewhere.
  const env = { ...process.env, CI: '1', SIGNING_KEY_FILE: resolve(process.env.SIGNING_KEY_FILE) };
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32', env });
  // The status is null when the command couldn't start or was ended by a signal, which must count
  // as a failure too.
  if (status !== 0) process.exit(status ?? 1);
}

function stop(sentence) {
  console.error(sentence);
  process.exit(1);
}
