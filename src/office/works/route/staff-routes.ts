import { compareText } from '../../../domain/text-order';
import { compareRouteStops, type RouteStop } from '../../../domain/works/route/route-stops';

export interface StaffRoute<Stop> {
  /** Null for the works that nobody is assigned to. */
  staffMemberId: string | null;
  stops: Stop[];
}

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
