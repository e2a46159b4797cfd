import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { bytesToHex, bytesToUtf8, concatBytes, hexToBytes, utf8ToBytes } from '@noble/ciphers/utils.js';
import type { KeyStore } from '../key-store/key-store';
import { randomBytes } from '../random/index';

const SERVICE = 'com.brimel.pos.at-rest';
const KEY_BYTES = 32;
const NONCE_BYTES = 24;

let key: Uint8Array | null = null;

/**
 * Secrets in the database are read in the middle of synchronous work, where no key store can be asked. So the one key
 * that seals them is fetched at start, before anything reads the database, and made on the first start.
 */
export async function loadAtRestKey(keyStore: KeyStore): Promise<void> {
  const kept = await keyStore.get(SERVICE);
  if (kept !== null && /^[0-9a-f]{64}$/.test(kept)) {
    key = hexToBytes(kept);
    return;
  }
  const made = randomBytes(KEY_BYTES);
  await keyStore.set(SERVICE, bytesToHex(made));
  key = made;
}

export function sealAtRest(text: string): string {
  if (key === null) throw new Error('The at-rest key is not loaded: a secret would be stored in the clear');
  const nonce = randomBytes(NONCE_BYTES);
  return bytesToHex(concatBytes(nonce, xchacha20poly1305(key, nonce).encrypt(utf8ToBytes(text))));
}

/** Null for whatever can't be opened: one bad row must not stop the work around it. */
export function openAtRest(sealed: string): string | null {
  if (key === null) return null;
  try {
    const bytes = hexToBytes(sealed);
    const nonce = bytes.subarray(0, NONCE_BYTES);
    return bytesToUtf8(xchacha20poly1305(key, nonce).decrypt(bytes.subarray(NONCE_BYTES)));
  } catch {
    return null;
  }
}
