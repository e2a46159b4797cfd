/*
 * Checks the geometry of the wide layout on a 1280 by 720 canvas with worked numbers: boxes at any
 * depth, walks along a path, the place of the edit card and the columns of a menu.
 */
import { expect, test } from 'vitest';
import {
  menuGridColumns,
  REGISTER_NODE_READER,
  registerBoxAtPath,
  registerEditCardBox,
  registerFrameAtPath,
  resolveRegisterRects,
} from './boxes';
import type { RegisterNode } from './register-layout';

const SCREEN = { widthDp: 1280, heightDp: 720 };

const menu: RegisterNode = { type: 'menu', x: 0, y: 0, w: 6, h: 12 };
const lines: RegisterNode = { type: 'lines', x: 0, y: 0, w: 12, h: 11 };
const total: RegisterNode = { type: 'total', x: 0, y: 11, w: 4, h: 1 };
/**
 * Fills the right half. Its children count x and w in twelfths of the container's width, but y and
 * h in rows of the root's height.
 */
const side = (...children: RegisterNode[]): RegisterNode => ({ type: 'container', x: 6, y: 0, w: 6, h: 12, children });

test('pieces stand 8 dp apart at any depth', () => {
  const boxes = resolveRegisterRects([menu, side(lines, total)], SCREEN);
  expect(boxes.map(({ piece, path }) => [piece.type, path])).toEqual([
    ['menu', [0]],
    ['lines', [1, 0]],
    ['total', [1, 1]],
  ]);
  // The cell is 6 × 106 = 636 wide and starts at 4; the inset takes 4 more on each side, which
  // gives 8 and 628.
  expect(boxes[0]).toMatchObject({ leftDp: 8, topDp: 8, widthDp: 628, heightDp: 704 });
  expect(boxes[2]!.leftDp).toBe(644);
  // Eleven rows of 712 / 12 = 59.333 come to 652.667; the root's margin and the inset add 4 each.
  expect(boxes[2]!.topDp).toBeCloseTo(660.667, 3);
  expect(boxes[2]!.widthDp).toBe(204);
  expect(boxes[2]!.heightDp).toBeCloseTo(51.333, 3);
});

test('a canvas without room gives boxes without size', () => {
  expect(resolveRegisterRects([menu], { widthDp: 5, heightDp: 5 })[0]).toMatchObject({
    leftDp: 8,
    widthDp: 0,
    heightDp: 0,
  });
});

test('a path leads to a cell and to the frame inside it', () => {
  const tree = [menu, side(lines, total)];
  const at = (path: number[]) => [
    registerBoxAtPath(tree, path, SCREEN, REGISTER_NODE_READER)?.leftDp,
    registerFrameAtPath(tree, path, SCREEN, REGISTER_NODE_READER)?.cellDp,
  ];
  // An empty path names no node, so there is a frame but no box; its cells are (1280 - 8) / 12 =
  // 106 wide.
  expect(at([])).toEqual([undefined, 106]);
  expect(at([1])).toEqual([640, 53]);
  expect(at([1, 1])).toEqual([640, undefined]);
  // The menu is a leaf, so the walk can't go on inside it and gives neither box nor frame.
  expect(at([0, 0])).toEqual([undefined, undefined]);
  expect(at([2])).toEqual([undefined, undefined]);
});

// In the second case the menu shares the container, so the card covers the lines alone: 640 + 8 ×
// 53 = 1064, plus 4 of inset, is 1068.
test.each<[string, RegisterNode[], object | null]>([
  ['the container of the lines', [menu, side(lines, total)], { leftDp: 644, topDp: 8, widthDp: 628, heightDp: 704 }],
  ['the lines beside a menu', [side({ ...menu, w: 8 }, { ...lines, x: 8, w: 4 })], { leftDp: 1068, widthDp: 204 }],
  ['the lines at the root', [{ ...lines, w: 3 }], { leftDp: 8, widthDp: 310 }],
  ['nothing without lines', [menu], null],
])('the edit card covers %s', (_, tree, box) => {
  const card = registerEditCardBox(tree, SCREEN);
  if (box) expect(card).toMatchObject(box);
  else expect(card).toBeNull();
});

test('a menu panel has 2 to 6 product columns', () => {
  // 262 rounds to one column and is raised to 2; 437.5 / 175 is 2.5, which rounds up to 3.
  expect([262, 437.5, 1100, 2000].map(menuGridColumns)).toEqual([2, 3, 6, 6]);
});
