import { compareRouteStops, plannedTime, type RouteStop } from '../../../domain/works/route/route-stops';

type DroppedStop = Omit<RouteStop, 'assignedStaffIds'>;

export interface RouteDropPlan {
  plannedStartAt: string | null;
  plannedEndAt: string | null;
  /** With these times the stop sorts exactly where it was dropped. */
  keepsOrder: boolean;
  /** The times are the stop's own. */
  unchanged: boolean;
}

/** What a dropped stop leaves between itself and its neighbour. */
export const ROUTE_DROP_STEP_MS = 60_000;

/** New times for a stop that was dragged to another place of its route: right after the one before it. */
export function planRouteDrop(stops: readonly DroppedStop[], moved: DroppedStop, position: number): RouteDropPlan {
  const others = stops.filter(({ id }) => id !== moved.id);
  const place = Math.min(Math.max(Math.trunc(position), 0), others.length);
  const [previous, next] = [others[place - 1], others[place]];

  const fits = (plannedStartAt: string | null) => {
    const stop = { id: moved.id, plannedStartAt };
    return (!previous || compareRouteStops(previous, stop) < 0) && (!next || compareRouteStops(stop, next) < 0);
  };

  const keepsOrder = fits(moved.plannedStartAt);
  const anchor = plannedTime((previous ?? next)?.plannedStartAt);
  if (keepsOrder || anchor === null) {
    const { plannedStartAt, plannedEndAt = null } = moved;
    return { plannedStartAt, plannedEndAt, keepsOrder, unchanged: true };
  }

  const beside = anchor + (previous ? ROUTE_DROP_STEP_MS : -ROUTE_DROP_STEP_MS);
  // Where there is no minute to spare, two stops can share a time, and their ids decide.
  const fitting = [beside, anchor].find((start) => fits(toText(start)));
  const start = fitting ?? beside;
  return {
    plannedStartAt: toText(start),
    plannedEndAt: endFor(moved, start),
    keepsOrder: fitting !== undefined,
    unchanged: false,
  };
}

/** The work lasts as long as before. An end without a start stays, as long as it is still one. */
function endFor({ plannedStartAt, plannedEndAt }: DroppedStop, start: number): string | null {
  const oldStart = plannedTime(plannedStartAt);
  const oldEnd = plannedTime(plannedEndAt);
  if (oldEnd === null) return null;
  if (oldStart === null) return oldEnd > start ? plannedEndAt! : null;
  return toText(start + oldEnd - oldStart);
}

const toText = (instant: number) => new Date(instant).toISOString();
