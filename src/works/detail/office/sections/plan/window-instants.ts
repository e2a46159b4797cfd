import { wallDiffMinutes, wallToInstant } from '../../../../../domain/works/times/day-time';
import type { DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { STEP_PROBLEM_TEXT } from '../../../../planning/create/model/steps';

type WindowInstants = { ok: true; startAt: string; endAt: string } | { ok: false; problem: string };

/** A window on the location's clock as the cloud keeps it. */
export function windowInstants({ start, end }: DayTimeWindow, timeZone: string): WindowInstants {
  if (wallDiffMinutes(start, end) <= 0) return { ok: false, problem: STEP_PROBLEM_TEXT.end_not_after_start };
  const [startAt, endAt] = [wallToInstant(start, timeZone), wallToInstant(end, timeZone)];
  return startAt && endAt ? { ok: true, startAt, endAt } : { ok: false, problem: 'Data o ora non valide.' };
}
