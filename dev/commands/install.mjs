// Runs before every command with whatever Node the machine has: installs what is missing, and says plainly what it can't.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';

if (Number(process.versions.node.split('.')[0]) < 20) {
  stop(`Serve Node 20 o più recente: questa macchina ha ${process.version}.`);
}
if (!isInstalled()) {
  console.log('Installo i pacchetti…');
  // A clean installation empties the folder first, under whatever is running from it.
  const how = existsSync('node_modules') ? 'install' : 'ci';
  const npm = spawnSync('npm', [how, '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (npm.status !== 0) stop('I pacchetti non si sono installati: controlla la rete e riprova.');
  if (!existsSync('node_modules/.bin/node')) {
    stop("Il pacchetto «node» non si è installato: permetti il suo script d'installazione.");
  }
}

/** npm notes what it has installed; all that the lock file names has to be there, save what is made for other machines. */
function isInstalled() {
  const noted = 'node_modules/.package-lock.json';
  if (!existsSync(noted) || !existsSync('node_modules/.bin/node')) return false;
  const there = JSON.parse(readFileSync(noted, 'utf8')).packages;
  const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
  return Object.entries(wanted).every(
    ([path, { version, optional }]) => !path || optional || there[path]?.version === version,
  );
}

function stop(sentence) {
  console.error(sentence);
  process.exit(1);
}
