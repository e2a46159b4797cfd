import { weekdayIndex } from '../times/calendar-days';

const WEEKDAYS = ['lunedì', 'martedì', 'mercoledì', 'giovedì', 'venerdì', 'sabato', 'domenica'];
const MONTHS = [
  'gennaio',
  'febbraio',
  'marzo',
  'aprile',
  'maggio',
  'giugno',
  'luglio',
  'agosto',
  'settembre',
  'ottobre',
  'novembre',
  'dicembre',
];

const capitalised = (word: string) => word.slice(0, 1).toUpperCase() + word.slice(1);
const twoDigits = (value: number) => String(value).padStart(2, '0');

const weekdayName = (day: string) => WEEKDAYS[weekdayIndex(day)] ?? '';

function partsOf(day: string) {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
  return { year, month, date, monthName: MONTHS[month - 1] ?? '' };
}

/** 3 */
export const dayOfMonth = (day: string): number => partsOf(day).date;

/** "mar" */
export const shortMonth = (day: string): string => partsOf(day).monthName.slice(0, 3);

/** "Lun" */
export const shortWeekday = (day: string): string => capitalised(weekdayName(day).slice(0, 3));

/** "L" */
export const weekdayLetter = (day: string): string => shortWeekday(day).slice(0, 1);

/** "3 mar" */
export const shortDayLabel = (day: string): string => `${dayOfMonth(day)} ${shortMonth(day)}`;

/** "3 marzo" */
export const fullDayLabel = (day: string): string => `${dayOfMonth(day)} ${partsOf(day).monthName}`;

/** "lunedì 3 marzo" */
export const dayHeading = (day: string): string => `${weekdayName(day)} ${fullDayLabel(day)}`;

/** "lunedì 3 marzo 2025" */
export const longDayLabel = (day: string): string => `${dayHeading(day)} ${yearText(day)}`;

/** "03/03/2025" */
export function numericDay(day: string): string {
  const { month, date } = partsOf(day);
  return `${twoDigits(date)}/${twoDigits(month)}/${yearText(day)}`;
}

/** "lunedì 03/03/2025" */
export const numericDayLabel = (day: string): string => `${weekdayName(day)} ${numericDay(day)}`;

/** "Marzo 2025" */
export const monthTitle = (day: string): string => `${capitalised(partsOf(day).monthName)} ${yearText(day)}`;

const yearText = (day: string) => String(partsOf(day).year).padStart(4, '0');
