import { useState } from 'react';

/** One child of the list, and which of the rows near the window it shows. */
export interface RowView {
  view: string | number;
  place: number;
}

/**
 * A row keeps its view while it is near. One that is scrolled near takes over the view of one that left, because filling
 * a view costs a fraction of making it. Not so when the data change: the finger may be on the row that goes, and its
 * press must not end on another.
 */
export function createRowViews() {
  let shown: unknown;
  let viewOf = new Map<string, number>();
  let made = 0;

  return (keys: readonly string[], data: unknown): RowView[] => {
    const left = new Map(data === shown ? viewOf : []);
    for (const key of keys) left.delete(key);
    const free = left.values();
    viewOf = new Map(keys.map((key) => [key, viewOf.get(key) ?? free.next().value ?? made++]));
    shown = data;
    // In the order of the views, so that scrolling moves none of them among its neighbours.
    return [...viewOf.values()].map((view, place) => ({ view, place })).sort((a, b) => a.view - b.view);
  };
}

export function useRowViews(keys: readonly string[], data: unknown): RowView[] {
  const [viewsFor] = useState(createRowViews);
  return viewsFor(keys, data);
}
