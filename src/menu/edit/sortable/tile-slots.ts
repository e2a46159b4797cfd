export interface TileSize {
  width: number;
  height: number;
}

export interface TileBox extends TileSize {
  x: number;
  y: number;
}

/**
 * Where each tile lies. Reckoned from their sizes: a browser tells when a tile has grown, and not when it was pushed aside.
 * Without columns they all stand in one row.
 */
export function tileSlots(sizes: readonly TileSize[], columns: number | null, gap: number): TileBox[] {
  const perLine = columns ?? Infinity;
  let [x, y, lineHeight] = [0, 0, 0];
  return sizes.map((size, index) => {
    if (index > 0 && index % perLine === 0) {
      y += lineHeight + gap;
      [x, lineHeight] = [0, 0];
    }
    const box = { ...size, x, y };
    x += size.width + gap;
    lineHeight = Math.max(lineHeight, size.height);
    return box;
  });
}
