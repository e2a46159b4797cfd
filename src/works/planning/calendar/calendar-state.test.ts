import { expect, it } from 'vitest';
import { afterDayPress, calendarTitle, readRange, stepped, type CalendarView } from './calendar-state';

it.each<[CalendarView, string, string, string]>([
  ['month', '2026-01-31', 'Gennaio 2026', '2026-02-28'],
  ['week', '2026-03-04', '2 – 8 mar 2026', '2026-03-11'],
  ['week', '2026-03-31', '30 mar – 5 apr 2026', '2026-04-07'],
  ['agenda', '2025-12-31', '29 dic – 4 gen 2026', '2026-01-07'],
  ['day', '2026-03-03', 'Mar 3 mar 2026', '2026-03-04'],
])('in the view «%s», %s is called %s, and the next step is %s', (view, selected, title, next) => {
  expect(calendarTitle({ view, selected })).toBe(title);
  expect(stepped({ view, selected }, 1)).toEqual({ view, selected: next });
});

it('reads the whole month and the whole week', () => {
  expect(readRange('2026-03-31')).toEqual({ from: '2026-03-01', to: '2026-04-05' });
  expect(readRange('2026-04-01')).toEqual({ from: '2026-03-30', to: '2026-04-30' });
});

it('opens a pressed day, but for the month that has the day’s works beside it', () => {
  const month = { view: 'month', selected: '2026-03-01' } as const;
  expect(afterDayPress('month-grid', month, '2026-03-09')).toEqual({ view: 'day', selected: '2026-03-09' });
  expect(afterDayPress('side-card', month, '2026-03-09')).toEqual({ view: 'month', selected: '2026-03-09' });
});
