const FIRST_OF_WORD = /(?<!\S)[\p{L}\p{Nd}]/gu;

/** Of the first two words that start with a letter or a digit. */
export function initialsOf(name: string): string {
  const initials = name.match(FIRST_OF_WORD)?.slice(0, 2);
  return initials ? initials.join('').toUpperCase() : '?';
}
