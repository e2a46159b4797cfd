import type { FloorShape } from './floor-table';

export const FLOOR_DEFAULT_SHAPE_SIZE = 80;

const SHAPES_PER_ROW = 6;
const FIRST_SHAPE_AT = 40;
const SHAPE_DISTANCE = 100;

export const autoShapePosition = (index: number) => ({
  left: FIRST_SHAPE_AT + (index % SHAPES_PER_ROW) * SHAPE_DISTANCE,
  top: FIRST_SHAPE_AT + Math.floor(index / SHAPES_PER_ROW) * SHAPE_DISTANCE,
});

/** The canvas that holds every shape. */
export function floorBounds(shapes: readonly FloorShape[], margin: number): { width: number; height: number } {
  if (shapes.length === 0) return { width: 1, height: 1 };
  let right = 0;
  let bottom = 0;
  for (const [index, { x, y, width, height }] of shapes.entries()) {
    const { left, top } = autoShapePosition(index);
    right = Math.max(right, (x ?? left) + (width ?? FLOOR_DEFAULT_SHAPE_SIZE));
    bottom = Math.max(bottom, (y ?? top) + (height ?? FLOOR_DEFAULT_SHAPE_SIZE));
  }
  return { width: Math.max(1, right + margin), height: Math.max(1, bottom + margin) };
}

/** Shrinks the content to what is there, never below the minimum, and never enlarges it. */
export function fitScale(contentSize: number, availableSize: number, minimumScale: number): number {
  const scale = contentSize > 0 ? availableSize / contentSize : 0;
  return Math.max(minimumScale, Math.min(1, Number.isFinite(scale) ? scale : 0));
}
