/** A printer's clock setting: the printer knows no zones. */
export interface ConfigDateTime {
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
}

const LOCAL_TIME = /^(\d{4})-(\d{2})-(\d{2})T(\d{2}):(\d{2})(:\d{2}(\.\d{1,3})?)?$/;

export function parseConfigDateTime(text: string): ConfigDateTime | null {
  const parts = LOCAL_TIME.exec(text);
  if (!parts) return null;
  const [year, month, day, hour, minute] = parts.slice(1, 6).map(Number) as [number, number, number, number, number];
  const possible =
    intInRange(year, 2000, 2099) &&
    intInRange(month, 1, 12) &&
    intInRange(day, 1, 31) &&
    intInRange(hour, 0, 23) &&
    intInRange(minute, 0, 59);
  return possible ? { year, month, day, hour, minute } : null;
}

export const ONLY_ON_EPSON = 'impostazione disponibile solo sulle Epson';
export const EMPTY_HEADER = 'intestazione vuota: serve almeno una riga';

export const invalidDateTime = (text: string): string =>
  `data e ora non valide: «${text}» (serve l'ora locale, es. 2026-10-30T14:05)`;

export const intInRange = (value: number, low: number, high: number): boolean =>
  Number.isInteger(value) && low <= value && value <= high;

export const isPrintableAscii = (text: string): boolean => /^[ -~]*$/.test(text);

export const notAscii = (text: string): string => `solo caratteri ASCII, senza accenti né simboli: «${text}»`;

/** As printers write days, hours and the numbers of their slots. */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');
