import { expect, it } from 'vitest';
import { mapMarkers, navigationUrl, regionFor, type MapStop } from './map-stops';

const stop = (id: string, latitude: number | null, longitude: number | null): MapStop => ({
  id,
  plannedStartAt: '2026-03-06T08:00:00.000Z',
  latitude,
  longitude,
  addressText: ' Via Prè 7, Genova ',
});

it('numbers the points as the cards, and leaves out those without a position', () => {
  const markers = mapMarkers([stop('c', 44.6, 8.9), stop('a', 44.4, 9), stop('b', null, 9), stop('d', NaN, 9)]);
  expect(markers.map(({ id, order }) => [id, order])).toEqual([
    ['a', 1],
    ['c', 3],
  ]);
  const region = regionFor(markers)!;
  expect([region.latitude, region.latitudeDelta, region.longitudeDelta].map((degrees) => degrees.toFixed(3))).toEqual([
    '44.500',
    '0.280',
    '0.140',
  ]);
  expect(regionFor(markers.slice(0, 1))).toMatchObject({ latitudeDelta: 0.01, longitudeDelta: 0.01 });
  expect(regionFor([])).toBeNull();
});

it('leads to the position, or else to the address', () => {
  const destination = (to: MapStop) => new URL(navigationUrl(to)!).searchParams.get('destination');
  expect(destination(stop('a', 44.4, 9))).toBe('44.4,9');
  expect(destination(stop('a', 95, 9))).toBe('Via Prè 7, Genova');
  expect(navigationUrl({ ...stop('a', null, null), addressText: ' ' })).toBeNull();
});
