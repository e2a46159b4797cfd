import { expect, test } from 'vitest';
import { panelPlace } from './panel-place';

test.each([
  ['centred under its pill', { x: 500, width: 200 }, { width: 1280, height: 800 }, { left: 330, width: 540 }],
  ['inside the right edge', { x: 1100, width: 160 }, { width: 1280, height: 800 }, { left: 724, width: 540 }],
  ['inside the left edge', { x: 20, width: 60 }, { width: 1280, height: 800 }, { left: 16, width: 540 }],
  ['as wide as a phone allows', { x: 200, width: 60 }, { width: 360, height: 740 }, { left: 16, width: 328 }],
])('the panel stands %s', (_, anchor, window, place) => {
  expect(panelPlace({ ...anchor, y: 10, height: 40 }, window)).toEqual({
    ...place,
    top: 58,
    maxHeight: window.height - 74,
  });
});
