import { randomBytes } from './index';

const HEX = Array.from({ length: 256 }, (_, byte) => byte.toString(16).padStart(2, '0'));

// Asking the platform costs as much for one id as for many, and a gesture needs several.
const POOL_BYTES = 1024;
let pool: Uint8Array = new Uint8Array(0);
let used = 0;

/** A random version 4 UUID: the id of every order, line, command, payment and local row. */
export function newId(): string {
  if (used === pool.length) {
    pool = randomBytes(POOL_BYTES);
    used = 0;
  }
  const bytes = pool.subarray(used, (used += 16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  let id = '';
  for (let i = 0; i < 16; i++) {
    if (i === 4 || i === 6 || i === 8 || i === 10) id += '-';
    id += HEX[bytes[i]!];
  }
  return id;
}
