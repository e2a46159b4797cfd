import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'chrome.exe'];

/** For playwright: the browser that this machine has. */
export function installedBrowser(): { executablePath: string } {
  const path: string = process.env.PATH ?? '';
  const places = path.split(delimiter).flatMap((folder) => NAMES.map((name) => join(folder, name)));
  const executablePath = process.env.CHROMIUM ?? places.find((place) => existsSync(place));
  if (!executablePath) throw new Error('Manca Chromium: installalo, o indica dove sta con CHROMIUM.');
  return { executablePath };
}
