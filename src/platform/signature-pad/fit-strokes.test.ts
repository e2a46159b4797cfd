import { expect, it } from 'vitest';
import { fitStrokes } from './fit-strokes';

/** Signed with the phone lying on its side. */
const signature = [
  {
    penColor: 'black',
    points: [
      { x: 100, y: 60, time: 1 },
      { x: 780, y: 200, time: 2 },
    ],
  },
];

it.each([
  ['stays as it is on the same sheet', 800, 300, null],
  [
    'shrinks as a whole on a narrower one',
    394,
    700,
    [
      { x: 50, y: 30 },
      { x: 390, y: 100 },
    ],
  ],
  [
    'shrinks as a whole on a lower one',
    800,
    104,
    [
      { x: 50, y: 30 },
      { x: 390, y: 100 },
    ],
  ],
  ['stays as it is on a sheet that isn’t shown', 0, 0, null],
])('a signature %s', (_what, width, height, points) => {
  const fitted = fitStrokes(signature, width, height);
  expect(fitted).toEqual(
    points && [{ penColor: 'black', points: points.map((point, index) => ({ ...point, time: index + 1 })) }],
  );
  // What was made to fit fits.
  if (fitted) expect(fitStrokes(fitted, width, height)).toBeNull();
});
