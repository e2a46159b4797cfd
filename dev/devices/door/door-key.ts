import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

export const newDoorKey = (): string => randomBytes(32).toString('base64url');

/** The same key at every start, so that a page left open goes on printing. Only the user who started the till can read it. */
export function keptDoorKey(file: string): string {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    const key = newDoorKey();
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, key, { mode: 0o600, flag: 'wx' });
    return key;
  }
}
