export const MAX_REMIND_DAYS = 365;
export const DEFAULT_REMIND_DAYS = '7';

/** How many days ahead; null for no reminder, and for a text that is no such number. */
export function parseRemindDays(text: string): number | null {
  const days = text.trim() ? Number(text) : Number.NaN;
  return Number.isInteger(days) && days >= 0 && days <= MAX_REMIND_DAYS ? days : null;
}

export const remindDaysInvalid = (text: string): boolean => text.trim() !== '' && parseRemindDays(text) === null;

export const remindDaysText = (days: number | null | undefined): string => (days == null ? '' : String(days));

export const REMIND_DAYS_PROBLEM = 'Un numero intero di giorni, da 0 a 365.';

const AHEAD: Partial<Record<number, string>> = { 0: 'il giorno stesso', 1: '1 giorno prima' };

export const remindSentence = (days: number): string =>
  `Compare tra le cose da fare ${AHEAD[days] ?? `${days} giorni prima`}.`;
