// Everything that has to hold before a change lands: types, lint, formatting, tests and journeys. `npm test -- src/store` runs
// the tests of one folder.
import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';

const RESULTS = 'dist/test-results.json';
const only = process.argv.slice(2);

const run = (command, ...args) =>
  spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' }).status === 0;

mkdirSync('dist', { recursive: true });
rmSync(RESULTS, { force: true });

const checks = [
  ['i tipi', run('tsc', '-p', '.')],
  ['il lint', run('oxlint')],
  ['il formato', run('oxfmt', '--check', '.')],
];
const tested = run('vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${RESULTS}`, ...only);

let passed = 0;
let failed = 0;
try {
  const results = JSON.parse(readFileSync(RESULTS, 'utf8'));
  passed = results.numPassedTests;
  // A file that doesn't load has no tests of its own to fail.
  failed =
    results.numFailedTests +
    results.testResults.filter((f) => f.status === 'failed' && f.assertionResults.length === 0).length;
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
