// Everything that has to hold before a change lands: types, lint, formatting, tests and journeys. `npm test -- src/store` runs
// the tests of one folder.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { relative } from 'node:path';

const RESULTS = 'dist/test-results.json';
const TESTS_LIMIT_MS = 30 * 60_000;
const only = process.argv.slice(2);

const onWindows = process.platform === 'win32';
const run = (command, ...args) => spawnSync(command, args, { stdio: 'inherit', shell: onWindows }).status === 0;

mkdirSync('dist', { recursive: true });
rmSync(RESULTS, { force: true });

const checks = [
  ['i tipi', run('tsc', '-p', '.')],
  ['il lint', run('oxlint')],
  ['il formato', run('oxfmt', '--check', '.')],
];
const tested = await runTests('--reporter=default', '--reporter=json', `--outputFile.json=${RESULTS}`, ...only);

let passed = 0;
let failed = 0;
try {
  const results = JSON.parse(readFileSync(RESULTS, 'utf8'));
  passed = results.numPassedTests;
  // A file that doesn't load has no tests of its own to fail.
  failed =
    results.numFailedTests +
    results.testResults.filter((f) => f.status === 'failed' && f.assertionResults.length === 0).length;
  tellSecondTries(results);
} catch {
  failed = 1;
}
if (!tested && failed === 0) failed = 1;
for (const [name, ok] of checks) {
  if (ok) passed += 1;
  else {
    failed += 1;
    console.log(`Non passa ${name}.`);
  }
}
console.log(`${passed} passed, ${failed} failed`);
process.exit(failed === 0 ? 0 : 1);

/** Whoever passed with a failure behind them. */
function tellSecondTries({ testResults }) {
  for (const { name, assertionResults } of testResults) {
    for (const { status, fullName, failureMessages } of assertionResults) {
      if (status !== 'passed' || failureMessages.length === 0) continue;
      console.log(`\nÈ riuscito solo al secondo tentativo: ${fullName} (${relative('.', name)})`);
      console.log(failureMessages.join('\n'));
    }
  }
}

/** A test in an endless loop can't be timed out from within, so all of them have a limit, and go together. */
async function runTests(...args) {
  const tests = spawn('vitest', ['run', ...args], { stdio: 'inherit', shell: onWindows, detached: !onWindows });
  const stop = () => (onWindows ? tests.kill() : process.kill(-tests.pid, 'SIGKILL'));
  const limit = setTimeout(() => {
    console.log(`I test non sono finiti in ${TESTS_LIMIT_MS / 60_000} minuti: uno non finisce mai.`);
    stop();
  }, TESTS_LIMIT_MS);
  process.once('SIGINT', stop).once('SIGTERM', stop);
  const [status] = await once(tests, 'exit');
  clearTimeout(limit);
  return status === 0;
}
