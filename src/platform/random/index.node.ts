type RandomBytes = (length: number) => Uint8Array;

let source: RandomBytes = (length) => crypto.getRandomValues(new Uint8Array(length));

/** For whoever has to meet the same ids again. */
export function drawRandomBytesFrom(seeded: RandomBytes): void {
  source = seeded;
}

export const randomBytes: RandomBytes = (length) => source(length);
