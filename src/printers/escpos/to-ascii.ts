const SIGNS_BY_ASCII = {
  a: 'àáâäãå',
  e: 'èéêë',
  i: 'ìíîï',
  o: 'òóôöõ°',
  u: 'ùúûü',
  c: 'ç',
  n: 'ñ',
  ss: 'ß',
  A: 'ÀÁÂÄ',
  E: 'ÈÉÊË',
  I: 'ÌÍÎÏ',
  O: 'ÒÓÔÖ',
  U: 'ÙÚÛÜ',
  C: 'Ç',
  N: 'Ñ',
  EUR: '€',
  "'": '‘’',
  '"': '“”',
  '-': '–—·−',
  '...': '…',
};

const ASCII_OF = new Map(
  Object.entries(SIGNS_BY_ASCII).flatMap(([ascii, signs]) => Array.from(signs, (sign) => [sign, ascii] as const)),
);

/** Ticket printers disagree on every character beyond ASCII, so none is sent. */
export const toAscii = (text: string): string => text.replace(/[^ -~]/gu, (sign) => ASCII_OF.get(sign) ?? '?');
