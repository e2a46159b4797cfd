/** The printer's alphabet is ASCII without the tilde, and control characters end its frames. */
export const serialText = (text: string, width: number): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[–—]/g, '-')
    .replace(/[‘’]/g, "'")
    .replace(/[^ -}]/g, '?')
    .slice(0, width);

/** A number in as many digits as the printer expects there. */
export const digits = (value: number | string, width: number): string =>
  String(Math.round(Number(value))).padStart(width, '0');

/** A text behind its length. */
export const textField = (text: string): string => digits(text.length, 2) + text;
