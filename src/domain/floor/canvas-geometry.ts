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

export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

const areaOf = ({ width, height }: Box) => width * height;

/** Whether they share more than an edge. */
export const overlap = (one: Box, other: Box): boolean =>
  one.left < other.left + other.width &&
  other.left < one.left + one.width &&
  one.top < other.top + other.height &&
  other.top < one.top + one.height;

/** Two tables may be joined over one between them, which stands on top of what they have become. */
export const isOnTop = (one: Box, other: Box): boolean => areaOf(one) < areaOf(other) && overlap(one, other);

/** The largest part of a box that nothing on top of it takes. */
export function clearPart(box: Box, onTop: readonly Box[]): Box {
  return onTop.reduce((clear, other) => {
    if (!overlap(clear, other)) return clear;
    const [right, bottom] = [clear.left + clear.width, clear.top + clear.height];
    const [otherRight, otherBottom] = [other.left + other.width, other.top + other.height];
    return [
      { ...clear, width: other.left - clear.left },
      { ...clear, left: otherRight, width: right - otherRight },
      { ...clear, height: other.top - clear.top },
      { ...clear, top: otherBottom, height: bottom - otherBottom },
    ]
      .filter(({ width, height }) => width > 0 && height > 0)
      .reduce((widest, part) => (areaOf(part) > areaOf(widest) ? part : widest), { ...clear, width: 0 });
  }, box);
}

/** Shrinks the content to what is there, never below the minimum, and never enlarges it. */
export function fitScale(contentSize: number, availableSize: number, minimumScale: number): number {
  const scale = contentSize > 0 ? availableSize / contentSize : 0;
  return Math.max(minimumScale, Math.min(1, Number.isFinite(scale) ? scale : 0));
}
