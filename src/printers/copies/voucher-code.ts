import { houseDay } from '../../domain/time/house-zone';

/** A code as it is kept, however it was typed or scanned. */
export const compactCode = (code: string): string => code.replace(/[^a-z\d]/gi, '').toUpperCase();

/** "ABCD-EFGH-IJKL", to be read out and typed. */
export const groupedCode = (code: string): string =>
  compactCode(code)
    .match(/.{1,4}/g)
    ?.join('-') ?? '';

/** "31/12/2026": what expires at midnight was good until the day before. */
export function lastValidDay(expiresAt: string, withYear = true): string {
  const [year, month, day] = houseDay(Date.parse(expiresAt) - 1).split('-');
  return withYear ? `${day}/${month}/${year}` : `${day}/${month}`;
}
