import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { randomBytes } from '../../../platform/random';

/** What a cheap tablet does before a finger notices. Each stored hash names its own rounds, so this one may change. */
const PIN_HASH_ROUNDS = 750;
const SCHEME = 'pbkdf2-sha256';

export const isValidPin = (pin: string): boolean => /^[0-9]{4,6}$/.test(pin);

export const newPinSalt = (): string => bytesToHex(randomBytes(16));

export function hashPin(pin: string, salt: string, rounds = PIN_HASH_ROUNDS): string {
  const digest = pbkdf2(sha256, pin, hexToBytes(salt), { c: rounds, dkLen: 32 });
  return `${SCHEME}$${rounds}$${bytesToHex(digest)}`;
}

export function pinMatches(pin: string, salt: string, stored: string): boolean {
  const [scheme, rounds] = stored.split('$');
  if (scheme !== SCHEME || !/^[0-9]+$/.test(rounds ?? '')) return false;
  const count = Number(rounds);
  if (count < 1 || !Number.isSafeInteger(count)) return false;

  const computed = hashPin(pin, salt, count);
  if (computed.length !== stored.length) return false;
  // Every character is compared, so that the time taken tells nothing about the first wrong one.
  let difference = 0;
  for (let i = 0; i < computed.length; i++) difference |= computed.charCodeAt(i) ^ stored.charCodeAt(i);
  return difference === 0;
}
