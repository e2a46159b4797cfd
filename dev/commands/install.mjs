// Runs before every command with whatever Node the machine has: installs what is missing, and says plainly what it can't.
// npm calls it again after each installation (`install.mjs done`), so that an installation by hand counts as well.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const installed = 'node_modules/.till-installed';
const wanted = readFileSync('package-lock.json', 'utf8');

if (process.argv[2] === 'done') {
  writeFileSync(installed, wanted);
} else {
  if (Number(process.versions.node.split('.')[0]) < 20) {
    stop(`Serve Node 20 o più recente: questa macchina ha ${process.version}.`);
  }
  if (!existsSync(installed) || readFileSync(installed, 'utf8') !== wanted) {
    console.log('Installo i pacchetti…');
    const npm = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
      stdio: 'inherit',
      shell: process.platform === 'win32',
    });
    if (npm.status !== 0) stop('I pacchetti non si sono installati: controlla la rete e riprova.');
    if (!existsSync('node_modules/.bin/node')) {
      stop("Il pacchetto «node» non si è installato: permetti il suo script d'installazione.");
    }
  }
}

function stop(sentence) {
  console.error(sentence);
  process.exit(1);
}
