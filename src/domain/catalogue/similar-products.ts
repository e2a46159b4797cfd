export interface NormalizedName {
  text: string;
  words: ReadonlySet<string>;
}

/** What a product is compared by. Of many products it is worth keeping. */
export interface ProductSimilarityKey {
  names: NormalizedName[];
  pricesCents: readonly number[];
}

/** From the surest sign of a duplicate to the weakest. */
const SIMILARITY_KINDS = ['same', 'contained', 'typo'] as const;
export type SimilarityKind = (typeof SIMILARITY_KINDS)[number];

export interface SimilarProductMatch<Item> {
  item: Item;
  kind: SimilarityKind;
}

interface ProductNames {
  name: string | null;
  internalName: string | null;
}

const ACCENTED = { a: 'àáâäãå', e: 'èéêë', i: 'ìíîï', o: 'òóôöõ', u: 'ùúûü', c: 'ç', n: 'ñ' };
const PLAIN_LETTERS = new Map(
  Object.entries(ACCENTED).flatMap(([plain, accented]) => [...accented].map((letter) => [letter, plain] as const)),
);

/** Small plain letters and digits, with one blank between words. */
export const normalizeProductName = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9]/g, (character) => PLAIN_LETTERS.get(character) ?? ' ')
    .replace(/ +/g, ' ')
    .trim();

/** How many slips of the finger a name of this length may hide. */
export function typoThreshold(length: number): number {
  if (length < 5) return 0;
  return length < 9 ? 1 : 2;
}

export const similarityKey = (product: ProductNames & { pricesCents: readonly number[] }): ProductSimilarityKey => ({
  names: normalizedNames(product),
  pricesCents: product.pricesCents,
});

function normalizedNames({ name, internalName }: ProductNames): NormalizedName[] {
  const texts = new Set([name, internalName].map((text) => normalizeProductName(text ?? '')));
  texts.delete('');
  return [...texts].map((text) => ({ text, words: new Set(text.split(' ')) }));
}

/** The likely duplicates of a new product, best first. One at another price is another product. */
export function findSimilarProducts<Item>(
  product: ProductNames & { priceCents: number | null },
  candidates: readonly { key: ProductSimilarityKey; item: Item }[],
): SimilarProductMatch<Item>[] {
  const names = normalizedNames(product);
  const matches: SimilarProductMatch<Item>[] = [];
  for (const { key, item } of candidates) {
    if (product.priceCents !== null && !key.pricesCents.includes(product.priceCents)) continue;
    const kinds = names.flatMap((name) => key.names.map((other) => similarityOf(name, other)));
    const kind = SIMILARITY_KINDS.find((candidate) => kinds.includes(candidate));
    if (kind) matches.push({ item, kind });
  }
  return SIMILARITY_KINDS.flatMap((kind) => matches.filter((match) => match.kind === kind));
}

function similarityOf(a: NormalizedName, b: NormalizedName): SimilarityKind | null {
  if (a.text === b.text) return 'same';
  const [fewer, more] = a.words.size <= b.words.size ? [a.words, b.words] : [b.words, a.words];
  if ([...fewer].every((word) => more.has(word))) return 'contained';
  const limit = typoThreshold(Math.max(a.text.length, b.text.length));
  return limit > 0 && isWithinTypos(a.text, b.text, limit) ? 'typo' : null;
}

/** A typo is a letter too many, missing or wrong, or two neighbours swapped. */
function isWithinTypos(a: string, b: string, limit: number): boolean {
  if (Math.abs(a.length - b.length) > limit) return false;
  let at = 0;
  while (at < a.length && a[at] === b[at]) at++;
  if (at === a.length || at === b.length) return true;
  if (limit === 0) return false;
  return (
    isWithinTypos(a.slice(at + 1), b.slice(at + 1), limit - 1) ||
    isWithinTypos(a.slice(at + 1), b.slice(at), limit - 1) ||
    isWithinTypos(a.slice(at), b.slice(at + 1), limit - 1) ||
    (a[at] === b[at + 1] && a[at + 1] === b[at] && isWithinTypos(a.slice(at + 2), b.slice(at + 2), limit - 1))
  );
}
