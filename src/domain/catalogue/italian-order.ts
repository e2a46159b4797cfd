let collator: Intl.Collator | undefined;

/** By the Italian alphabet, where accents and capitals only decide between names that are otherwise equal. */
export function compareItalian(a: string, b: string): number {
  collator ??= new Intl.Collator('it');
  return collator.compare(a, b);
}
