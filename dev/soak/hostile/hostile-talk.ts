import { concatBytes } from '@noble/hashes/utils.js';
import type { Dice } from '../clockwork/dice';
import type { Listener } from './listener';

const HUGE_BYTES = 1024 * 1024;
const CHUNK_BYTES = 64 * 1024;

const utf8 = new TextEncoder();

/** What opens something in the languages that the house's devices speak. */
const OPENERS = ['[', '{"a":', '<a>', '<a ', '"\\', '\u0001', '\u0002', '1,  ', '\r\n'].map((text) =>
  utf8.encode(text),
);

type Talk = (dice: Dice, sample: Uint8Array) => Uint8Array;

const randomBytes = (dice: Dice, length: number) => Uint8Array.from({ length }, () => dice.between(0, 255));

function repeated(bytes: Uint8Array, length = HUGE_BYTES): Uint8Array {
  const all = new Uint8Array(length);
  for (let at = 0; at < length; at += bytes.length) all.set(bytes.subarray(0, length - at), at);
  return all;
}

function partOf(dice: Dice, sample: Uint8Array): Uint8Array {
  const from = dice.between(0, sample.length - 1);
  return sample.slice(from, dice.between(from + 1, sample.length));
}

const TALKS: Record<string, Talk> = {
  random: (dice) => randomBytes(dice, dice.upTo(CHUNK_BYTES)),
  cut: partOf,
  changed(dice, sample) {
    const bytes = sample.slice();
    for (let changes = dice.upTo(8); changes > 0; changes--) {
      bytes[dice.between(0, bytes.length - 1)] = dice.between(0, 255);
    }
    return bytes;
  },
  replayed: (_dice, sample) => sample,
  endless: (dice, sample) => repeated(partOf(dice, sample)),
  deep(dice, sample) {
    const at = dice.between(0, sample.length);
    const opened = repeated(dice.oneOf(OPENERS));
    return concatBytes(sample.subarray(0, at), opened.subarray(0, CHUNK_BYTES), sample.subarray(at));
  },
  huge: (dice) => repeated(dice.oneOf(OPENERS)),
};

export interface HostileTalk {
  kind: string;
  /** As they come off a network. */
  chunks: Uint8Array[];
}

/** What a broken device says, or somebody who means harm and has heard what is usually said. */
export function hostileTalk(dice: Dice, { samples, chunkBytes = CHUNK_BYTES }: Listener): HostileTalk {
  const kind = dice.oneOf(Object.keys(TALKS));
  const bytes = TALKS[kind]!(dice, dice.oneOf(samples));
  const chunks: Uint8Array[] = [];
  for (let at = 0; at < bytes.length; at += chunkBytes) chunks.push(bytes.subarray(at, at + chunkBytes));
  return { kind, chunks };
}
