import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { delimiter, dirname, join } from 'node:path';
import { chromium } from 'playwright-core';

/** Chromium without windows, and without the pages of its own that these show: a quarter less work for the processor. */
const SHELL = 'chromium-headless-shell';
const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'chrome.exe'];

/** For playwright: the browser that this machine has, or gets now. */
export function installedBrowser(): { executablePath: string } {
  const executablePath = process.env.CHROMIUM ?? findBrowser() ?? installBrowser();
  if (!executablePath) {
    throw new Error('Manca Chromium, e non si è lasciato installare: installalo, o indica dove sta con CHROMIUM.');
  }
  return { executablePath };
}

function findBrowser(): string | undefined {
  const path: string = process.env.PATH ?? '';
  const folders = path.split(delimiter);
  const places = folders.flatMap((folder) => NAMES.map((name) => join(folder, name)));
  const shells = folders.map((folder) => join(folder, SHELL));
  return [...shells, chromium.executablePath(), ...places].find((place) => existsSync(place));
}

/** The system's own package brings the libraries that a browser needs; only root may install it. */
function installBrowser(): string | undefined {
  console.log('Installo Chromium…');
  const run = (command: string, ...args: string[]) =>
    spawnSync(command, args, { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0;
  // Without them a page is drawn in whatever letters the machine has, and they are wider.
  const install = (name: string) => run('apt-get', 'install', '-y', '-qq', name, 'fonts-liberation');
  const isRoot = process.getuid?.() === 0;
  // Older systems have only the one with windows.
  if (isRoot && run('apt-get', 'update', '-qq') && !install(SHELL)) install('chromium');
  if (!findBrowser()) {
    const playwright = join(dirname(createRequire(import.meta.url).resolve('playwright-core/package.json')), 'cli.js');
    run(process.execPath, playwright, 'install', '--no-shell', ...(isRoot ? ['--with-deps'] : []), 'chromium');
  }
  return findBrowser();
}
