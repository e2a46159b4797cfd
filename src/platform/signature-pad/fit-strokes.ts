interface Stroke {
  points: readonly { x: number; y: number }[];
}

/** Half the widest line, and a little air. */
const MARGIN = 4;

/**
 * A phone that is turned makes the sheet narrower or lower than it was, and would cut off what somebody has drawn.
 * Answers the whole drawing as large as it can be; null when it fits as it is.
 */
export function fitStrokes<Drawn extends Stroke>(strokes: readonly Drawn[], width: number, height: number) {
  const points = strokes.flatMap((stroke) => stroke.points);
  const right = Math.max(0, ...points.map(({ x }) => x));
  const bottom = Math.max(0, ...points.map(({ y }) => y));
  if (width <= MARGIN || height <= MARGIN || (right <= width && bottom <= height)) return null;
  const scale = Math.min((width - MARGIN) / right, (height - MARGIN) / bottom);
  return strokes.map((stroke) => ({
    ...stroke,
    points: stroke.points.map((point) => ({ ...point, x: point.x * scale, y: point.y * scale })),
  }));
}
