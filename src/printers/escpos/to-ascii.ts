import { fractionsInDigits } from '../fractions-in-digits';

const SIGNS_BY_ASCII = {
  ss: 'ß',
  o: '°',
  EUR: '€',
  "'": '‘’´',
  '"': '“”',
  '-': '–—·−',
  '...': '…',
  // Of a name pasted from a menu.
  ' ': '\u00a0',
};

const ASCII_OF = new Map(
  Object.entries(SIGNS_BY_ASCII).flatMap(([ascii, signs]) => Array.from(signs, (sign) => [sign, ascii] as const)),
);

/** Ticket printers disagree on every character beyond ASCII, so none is sent: letters lose their accents. */
export const toAscii = (text: string): string =>
  fractionsInDigits(text)
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[^ -~]/gu, (sign) => ASCII_OF.get(sign) ?? '?');
