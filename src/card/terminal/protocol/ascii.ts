const ACCENTED = {
  a: 'àáâäãå',
  e: 'èéêë',
  i: 'ìíîï',
  o: 'òóôöõ',
  u: 'ùúûü',
  c: 'ç',
  n: 'ñ',
  A: 'ÀÁÂÄÃÅ',
  E: 'ÈÉÊË€',
  I: 'ÌÍÎÏ',
  O: 'ÒÓÔÖÕ',
  U: 'ÙÚÛÜ',
  C: 'Ç',
  N: 'Ñ',
  "'": '’‘',
  '"': '“”',
  '-': '–—',
};

const ASCII_OF = new Map(
  Object.entries(ACCENTED).flatMap(([ascii, signs]) => Array.from(signs, (sign) => [sign, ascii] as const)),
);

/** Fields have a fixed width, so each character becomes exactly one. */
export const toAscii = (text: string): string => text.replace(/[^ -~]/gu, (sign) => ASCII_OF.get(sign) ?? ' ');

export const asciiBytes = (text: string): Uint8Array =>
  Uint8Array.from(text, (character) => character.charCodeAt(0) & 0x7f);

/** One character a byte, untrimmed. */
export const readAscii = (bytes: Uint8Array): string => String.fromCharCode(...bytes);
