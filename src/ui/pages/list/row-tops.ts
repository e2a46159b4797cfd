/** Where each row begins, from the top of the list; after them, where the last one ends. */
export function rowTops<Item>(rows: readonly Item[], heightOf: (row: Item) => number): number[] {
  let end = 0;
  return [0, ...rows.map((row) => (end += heightOf(row)))];
}

/** The row at that height of the list; the first or the last one beyond its ends. */
export function rowAt(tops: readonly number[], y: number): number {
  let [first, after] = [0, Math.max(1, tops.length - 1)];
  while (after - first > 1) {
    const middle = (first + after) >> 1;
    if (tops[middle]! <= y) first = middle;
    else after = middle;
  }
  return first;
}
