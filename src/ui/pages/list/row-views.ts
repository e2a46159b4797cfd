import { useState } from 'react';

/** One child of the list, and which of the rows near the window it shows. */
export interface RowView {
  view: string | number;
  place: number;
}

/**
 * A row that stays near keeps its view, so that a press ends on the row where it began. One that comes near takes over
 * the view of one that left: to fill a view costs a fraction of making it.
 */
export function createRowViews() {
  let keyOf: string[] = [];

  return (keys: readonly string[]): RowView[] => {
    const placeOf = new Map(keys.map((key, place) => [key, place]));
    const unseen = new Set(keys.keys());
    const kept = keys.map((_, view) => {
      const place = placeOf.get(keyOf[view]!);
      return place !== undefined && unseen.delete(place) ? place : undefined;
    });
    const coming = unseen.values();
    const places = kept.map((place) => place ?? coming.next().value!);
    keyOf = places.map((place) => keys[place]!);
    return places.map((place, view) => ({ view, place }));
  };
}

export function useRowViews(keys: readonly string[]): RowView[] {
  const [viewsFor] = useState(createRowViews);
  return viewsFor(keys);
}
