import {
  dayOfMonth,
  monthTitle,
  shortDayLabel,
  shortMonth,
  shortWeekday,
} from '../../../domain/works/labels/day-labels';
import {
  addDays,
  addMonths,
  firstOfMonth,
  lastOfMonth,
  monthOf,
  weekDays,
} from '../../../domain/works/times/calendar-days';
import type { DayRange } from '../home/view-filter';

export type CalendarView = 'month' | 'week' | 'day' | 'agenda';

export interface CalendarState {
  view: CalendarView;
  selected: string;
}

/** Where a day was pressed. */
export type DayPressSource = 'month-grid' | 'week-header' | 'agenda-title' | 'side-card';

/** Beside the phone's month stand the works of the day, so there the month stays. */
export const afterDayPress = (source: DayPressSource, { view }: CalendarState, day: string): CalendarState => ({
  view: source === 'side-card' ? view : 'day',
  selected: day,
});

/** The day that somebody sees chosen. Of a longer time it only says which one is shown. */
export const dayInSight = ({ view, selected }: CalendarState, isPhone: boolean): string | undefined =>
  view === 'day' || (view === 'month' && isPhone) ? selected : undefined;

const STEPS: Record<CalendarView, (day: string, by: number) => string> = {
  month: addMonths,
  week: (day, by) => addDays(day, 7 * by),
  agenda: (day, by) => addDays(day, 7 * by),
  day: addDays,
};

export const stepped = ({ view, selected }: CalendarState, by: number): CalendarState => ({
  view,
  selected: STEPS[view](selected, by),
});

/** "2 – 8 mar 2026", "30 mar – 5 apr 2026" */
function weekTitle(day: string): string {
  const days = weekDays(day);
  const [monday, sunday] = [days[0]!, days[6]!];
  const from = monthOf(monday) === monthOf(sunday) ? dayOfMonth(monday) : `${dayOfMonth(monday)} ${shortMonth(monday)}`;
  return `${from} – ${shortDayLabel(sunday)} ${sunday.slice(0, 4)}`;
}

const TITLES: Record<CalendarView, (day: string) => string> = {
  month: monthTitle,
  week: weekTitle,
  agenda: weekTitle,
  day: (day) => `${shortWeekday(day)} ${shortDayLabel(day)} ${day.slice(0, 4)}`,
};

export const calendarTitle = ({ view, selected }: CalendarState): string => TITLES[view](selected);

/** The whole month and the whole week of the day, so that another view has nothing to read. */
export function readRange(selected: string): DayRange {
  const days = weekDays(selected);
  const [from, to] = [firstOfMonth(selected), lastOfMonth(selected)];
  return { from: days[0]! < from ? days[0]! : from, to: days[6]! > to ? days[6]! : to };
}
