import { addressLine } from '../../../domain/works/labels/work-labels';
import { compareRouteStops } from '../../../domain/works/route/route-stops';
import type { MapPoint, MapRegion } from '../../../platform/map/map';
import type { TodayStop } from '../../data/today/today-view';

/** A stop of the route as the map and the way there need it. */
export interface MapStop {
  id: string;
  plannedStartAt: string | null;
  latitude: number | null;
  longitude: number | null;
  addressText: string | null;
}

export const mapStopOf = ({ work: { id, plannedStartAt, address } }: TodayStop): MapStop => ({
  id,
  plannedStartAt,
  latitude: address?.latitude ?? null,
  longitude: address?.longitude ?? null,
  addressText: addressLine(address),
});

const isWithin = (degrees: number | null, most: number): degrees is number =>
  degrees !== null && Math.abs(degrees) <= most;

const positionOf = ({ latitude, longitude }: MapStop) =>
  isWithin(latitude, 90) && isWithin(longitude, 180) ? { latitude, longitude } : null;

/** Numbered as the cards are; a stop of which nobody knows the position keeps its number, but has no point. */
export const mapMarkers = (stops: readonly MapStop[]): MapPoint[] =>
  stops.toSorted(compareRouteStops).flatMap((stop, index) => {
    const position = positionOf(stop);
    return position ? [{ id: stop.id, order: index + 1, ...position }] : [];
  });

/** Some room around the points, and a few streets around a single one. */
const MARGIN = 1.4;
const LEAST_DEGREES = 0.01;

/** What shows every marker; null without any. */
export function regionFor(markers: readonly MapPoint[]): MapRegion | null {
  if (markers.length === 0) return null;
  const frame = (degrees: number[]) => {
    const [least, most] = [Math.min(...degrees), Math.max(...degrees)];
    return { centre: (least + most) / 2, delta: Math.max((most - least) * MARGIN, LEAST_DEGREES) };
  };
  const [vertical, horizontal] = [frame(markers.map((m) => m.latitude)), frame(markers.map((m) => m.longitude))];
  return {
    latitude: vertical.centre,
    longitude: horizontal.centre,
    latitudeDelta: vertical.delta,
    longitudeDelta: horizontal.delta,
  };
}

/** The way there, for whatever shows maps on the device. */
export function navigationUrl(stop: MapStop): string | null {
  const position = positionOf(stop);
  const destination = position ? `${position.latitude},${position.longitude}` : stop.addressText?.trim();
  return destination ? `https://www.google.com/maps/dir/?api=1&destination=${encodeURIComponent(destination)}` : null;
}
