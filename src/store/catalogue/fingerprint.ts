import { atOnce, type Pausable } from './pauses';

const PART_END = 31;
const UNITS_PER_STEP = 50_000;

/** Two lists of parts with the same fingerprint hold the same texts, members in the same order included. */
export const catalogFingerprint = (parts: readonly unknown[]) => atOnce(fingerprinting(parts));

/** Two 32-bit FNV-like hashes with different multipliers, and the length. */
export function* fingerprinting(parts: readonly unknown[]): Pausable<string> {
  let first = 0x811c9dc5;
  let second = 0x01000193;
  let length = 0;
  for (const part of parts) {
    const text = JSON.stringify(part) + String.fromCharCode(PART_END);
    for (let start = 0; start < text.length; start += UNITS_PER_STEP) {
      const end = Math.min(start + UNITS_PER_STEP, text.length);
      for (let i = start; i < end; i++) {
        const unit = text.charCodeAt(i);
        first = Math.imul(first ^ unit, 0x01000193);
        second = Math.imul(second ^ unit, 0x5bd1e995);
      }
      yield;
    }
    length += text.length;
  }
  return `${hex(first)}${hex(second)}:${length}`;
}

const hex = (hash: number) => (hash >>> 0).toString(16);
