import type { FieldWork } from '../../../domain/works/field-work';
import { wallKey, type DayTime } from '../../../domain/works/times/day-time';

export interface WorkFormValues {
  title: string;
  description: string;
  customerId: string | null;
  addressId: string | null;
  priority: FieldWork['priority'];
  start: DayTime | null;
  end: DayTime | null;
}

const PLAIN_VALUES = ['title', 'description', 'customerId', 'addressId', 'priority'] as const;
const TIMES = ['start', 'end'] as const;

const timeKey = (time: DayTime | null) => time && wallKey(time);

/** Whether leaving the form would lose something. */
export const hasUnsavedChanges = (before: WorkFormValues, now: WorkFormValues): boolean =>
  PLAIN_VALUES.some((name) => before[name] !== now[name]) ||
  TIMES.some((name) => timeKey(before[name]) !== timeKey(now[name]));
