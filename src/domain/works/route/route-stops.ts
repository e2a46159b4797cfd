import { compareText } from '../../text-order';

export interface RouteStop {
  id: string;
  plannedStartAt: string | null;
  plannedEndAt?: string | null;
  assignedStaffIds: readonly string[];
}

export interface StaffRoute<Stop> {
  /** Null for the works that nobody is assigned to. */
  staffMemberId: string | null;
  stops: Stop[];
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

/** One route for each member of the staff, the earliest first. A work of two people is a stop of both. */
export function orderRouteStops<Stop extends Omit<RouteStop, 'plannedEndAt'>>(
  stops: readonly Stop[],
): StaffRoute<Stop>[] {
  const inOrder = [...stops].sort(compareRouteStops);
  const staffIds = new Set(inOrder.flatMap(({ assignedStaffIds }) => assignedStaffIds));
  const routes: StaffRoute<Stop>[] = [...staffIds]
    .map((staffMemberId) => ({
      staffMemberId,
      stops: inOrder.filter(({ assignedStaffIds }) => assignedStaffIds.includes(staffMemberId)),
    }))
    .sort((a, b) => compareRouteStops(a.stops[0]!, b.stops[0]!) || compareText(a.staffMemberId, b.staffMemberId));
  const unassigned = inOrder.filter(({ assignedStaffIds }) => assignedStaffIds.length === 0);
  return unassigned.length > 0 ? [...routes, { staffMemberId: null, stops: unassigned }] : routes;
}
