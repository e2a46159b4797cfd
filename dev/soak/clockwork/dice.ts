import { seededRandom } from '../../cloud/seeded-random';

export interface Dice {
  /** A whole number, both ends included. */
  between(from: number, to: number): number;
  /** From 0, never, to 1, always. */
  falls(probability: number): boolean;
  oneOf<Item>(items: readonly Item[]): Item;
  shuffled<Item>(items: readonly Item[]): Item[];
  /** Short times are as likely as long ones: 1 to 10 as often as 10 to 100. */
  upTo(most: number): number;
  /** Dice of their own for somebody, so that what others do doesn't change their luck. */
  another(): Dice;
}

/** Chance, the same for the same seed. */
export function createDice(seed: number): Dice {
  const random = seededRandom(seed);
  const between = (from: number, to: number) => from + Math.floor(random() * (to - from + 1));
  return {
    between,
    falls: (probability) => random() < probability,
    oneOf: (items) => items[between(0, items.length - 1)]!,
    shuffled(items) {
      const left = [...items];
      return items.map(() => left.splice(between(0, left.length - 1), 1)[0]!);
    },
    upTo: (most) => Math.floor(most ** random()),
    another: () => createDice(between(1, 2 ** 31)),
  };
}
