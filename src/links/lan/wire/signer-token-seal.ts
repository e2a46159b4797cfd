import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { toBase64 } from '../../../platform/base64';
import { randomBytes } from '../../../platform/random/index';
import { fromBase64 } from './base64-bytes';

const PREFIX = 'xc1.';
const LABEL = 'lan-signer-token-v1';
const NONCE_BYTES = 24;
const PRINTABLE = /^[ -~]*$/;

/** Whoever listens on the network learns nothing of the approval, and can't use it for another command. */
export function sealSignerToken(secret: Uint8Array, commandId: string, token: string): string {
  const nonce = randomBytes(NONCE_BYTES);
  const sealed = cipher(secret, nonce, commandId).encrypt(utf8ToBytes(token));
  return `${PREFIX}${toBase64(nonce)}.${toBase64(sealed)}`;
}

/** Null for what wasn't sealed with this key for this command. */
export function openSignerToken(secret: Uint8Array, commandId: string, text: string): string | null {
  if (!text.startsWith(PREFIX)) return null;
  const [nonce, sealed, ...rest] = text.slice(PREFIX.length).split('.').map(fromBase64);
  if (!nonce || !sealed || rest.length > 0) return null;
  try {
    const token = String.fromCharCode(...cipher(secret, nonce, commandId).decrypt(sealed));
    return PRINTABLE.test(token) ? token : null;
  } catch {
    return null;
  }
}

const cipher = (secret: Uint8Array, nonce: Uint8Array, commandId: string) =>
  xchacha20poly1305(hkdf(sha256, secret, undefined, utf8ToBytes(LABEL), 32), nonce, utf8ToBytes(commandId));
