import { addMinutesToLocal, minutesBetweenLocal } from './local-minutes';

/** The hours somebody worked, on the location's clock: days "YYYY-MM-DD" and times "HH:MM". */
export interface WorkLogWindow {
  date: string;
  start: string;
  endDate: string;
  end: string;
}

export interface WorkLogDraft extends WorkLogWindow {
  employeeId: string;
}

/** Local texts "2026-03-07T20:30". */
export interface PlannedSlot {
  start: string | null;
  end: string | null;
}

export const WORK_LOG_CHIPS = ['+30m', '+1h', 'full_slot'] as const;
export type WorkLogChip = (typeof WORK_LOG_CHIPS)[number];

export const DEFAULT_LOG_MINUTES = 60;

const CHIP_MINUTES = { '+30m': 30, '+1h': 60 };

/** The planned hours, or else the hour that ends now. */
export function workLogDefaults(work: {
  plannedStart: string | null;
  plannedEnd: string | null;
  nowLocal: string;
  employeeId: string;
}): WorkLogDraft | null {
  const { plannedStart, plannedEnd, nowLocal, employeeId } = work;
  const window = plannedWindow({ start: plannedStart, end: plannedEnd }) ?? lastHour(nowLocal);
  return window && { ...window, employeeId };
}

export function applyWorkLogChip<Window extends WorkLogWindow>(
  chip: WorkLogChip,
  window: Window,
  planned?: PlannedSlot | null,
): Window {
  if (chip === 'full_slot') return { ...window, ...(planned && plannedWindow(planned)) };
  const later = addMinutesToLocal(`${window.endDate}T${window.end}`, CHIP_MINUTES[chip]);
  if (later === null) return window;
  const [endDate, end] = splitLocal(later);
  return { ...window, endDate, end };
}

function lastHour(nowLocal: string): WorkLogWindow | null {
  const start = addMinutesToLocal(nowLocal, -DEFAULT_LOG_MINUTES);
  return start === null ? null : windowOf(start, nowLocal);
}

function plannedWindow({ start, end }: PlannedSlot): WorkLogWindow | null {
  return start && end && (minutesBetweenLocal(start, end) ?? 0) > 0 ? windowOf(start, end) : null;
}

function windowOf(from: string, to: string): WorkLogWindow {
  const [date, start] = splitLocal(from);
  const [endDate, end] = splitLocal(to);
  return { date, start, endDate, end };
}

const splitLocal = (local: string) => local.split('T') as [day: string, time: string];
