import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

export const newDoorKey = (): string => randomBytes(32).toString('base64url');

/** The same key at every start, so that a page left open goes on printing. Only the user who started the till can read it. */
export function keptDoorKey(file: string): string {
  const kept = existsSync(file) ? readFileSync(file, 'utf8') : '';
  if (kept !== '') return kept;
  const key = newDoorKey();
  // A full disk leaves an empty file behind.
  rmSync(file, { force: true });
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, key, { mode: 0o600, flag: 'wx' });
  return key;
}
