import { compareText } from '../../text-order';

export interface RouteStop {
  id: string;
  plannedStartAt: string | null;
  plannedEndAt?: string | null;
  assignedStaffIds: readonly string[];
}

type PlannedStop = Pick<RouteStop, 'id' | 'plannedStartAt'>;

/** The instant of the text, or null for one that names none. */
export function plannedTime(instant: string | null | undefined): number | null {
  const time = Date.parse(instant ?? '');
  return Number.isNaN(time) ? null : time;
}

/** In the order of their times; the works without one come last. */
export const compareRouteStops = (a: PlannedStop, b: PlannedStop) =>
  sortTime(a) - sortTime(b) || compareText(a.id, b.id);

const sortTime = ({ plannedStartAt }: PlannedStop) => plannedTime(plannedStartAt) ?? Number.MAX_SAFE_INTEGER;
