import { wallToInstant, type DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { STEP_PROBLEM_TEXT } from '../../../../planning/create/model/steps';

type WindowInstants = { ok: true; startAt: string; endAt: string } | { ok: false; problem: string };

/** A window on the location's clock as the cloud keeps it. */
export function windowInstants({ start, end }: DayTimeWindow, timeZone: string): WindowInstants {
  const [startAt, endAt] = [wallToInstant(start, timeZone), wallToInstant(end, timeZone)];
  if (!startAt || !endAt) return { ok: false, problem: 'Data o ora non valide.' };
  // Not by the clocks: of the hour that they skip, the last minute may come before the first of the next one.
  if (Date.parse(endAt) <= Date.parse(startAt)) return { ok: false, problem: STEP_PROBLEM_TEXT.end_not_after_start };
  return { ok: true, startAt, endAt };
}
