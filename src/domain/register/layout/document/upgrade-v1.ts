/*
 * Converts a layout of columns into one root list on the grid. Unreadable elements and empty
 * columns go first, then `columnWidths` shares out the width and `columnContent` fills each
 * column, which becomes a single piece or a container. Heights come from `stack`, which gives
 * fixed rows to some elements and splits the others among the rest. Buttons aren't validated and
 * nothing is cut at the edges, so the result has to go through a reader that does both.
 */
import { isRecord, type JsonObject } from '../../../json';
import { REGISTER_GRID_COLUMNS, REGISTER_GRID_ROWS } from '../grid';
import { REGISTER_LAYOUT_VERSION, type RegisterElementType } from '../register-layout';
import { arrayOf, elementsOf, isOneOf, isRegisterElementType } from './raw-nodes';

// The first layouts were columns of stacked elements instead of a grid; businesses that never redrew theirs still send them.

export interface RegisterLayoutV1 extends JsonObject {
  columns: readonly unknown[];
  /** Percent of the free width that the menu takes from the order. */
  menuShare?: unknown;
}

interface Element extends JsonObject {
  type: RegisterElementType;
}

const MENU_SHARES = [40, 45, 50, 55, 60, 65, 70, 75];
const DEFAULT_MENU_SHARE = 60;
const MIN_MENU_COLUMNS = 3;
const MIN_ORDER_COLUMNS = 4;
const KEYPAD_ROWS = 4;

/**
 * A missing version counts as 1, but any `root` means that the document is already a grid.
 */
export const isRegisterLayoutV1 = (value: unknown): value is RegisterLayoutV1 =>
  isRecord(value) &&
  !('root' in value) &&
  Array.isArray(value.columns) &&
  (value.version === 1 || value.version === undefined);

/** The same register on the grid. What doesn't fit runs past the grid's edge, where the reader drops it. */
export function upgradeRegisterLayoutV1({ columns, menuShare, ...kept }: RegisterLayoutV1): JsonObject {
  // Empty columns go before the widths are worked out, or they would take width from the others.
  const stacks = columns.map(readableElements).filter((elements) => elements.length > 0);
  const widths = columnWidths(stacks, isOneOf(MENU_SHARES, menuShare) ? menuShare : DEFAULT_MENU_SHARE);
  let x = 0;
  const children = stacks.map((elements, index) => {
    const rect = { x, y: 0, w: widths[index]!, h: REGISTER_GRID_ROWS };
    x += rect.w;
    // The rect is spread last, so the place worked out here always stands.
    return { ...columnContent(elements), ...rect };
  });
  return { ...kept, version: REGISTER_LAYOUT_VERSION, root: { children } };
}

const readableElements = (column: unknown): Element[] =>
  (elementsOf(column) ?? []).filter(
    (element): element is Element =>
      isRecord(element) &&
      isRegisterElementType(element.type) &&
      (element.type !== 'buttons' || arrayOf(element.buttons).length > 0),
  );

const holds = (elements: readonly Element[], type: RegisterElementType) =>
  elements.some((element) => element.type === type);

/**
 * Columns without menu or order have a fixed width, and those two divide what is left. A column is
 * judged by the first match, so one with both menu and order counts as a menu.
 */
function columnWidths(stacks: readonly Element[][], menuShare: number): number[] {
  const kinds = stacks.map((elements) => {
    if (holds(elements, 'menu')) return 'menu';
    if (holds(elements, 'order')) return 'order';
    if (holds(elements, 'keypad')) return 3;
    return isOverfullButtonColumn(elements) ? 2 : 1;
  });
  const fixed = kinds.reduce<number>((sum, kind) => sum + (typeof kind === 'number' ? kind : 0), 0);
  const free = Math.max(0, REGISTER_GRID_COLUMNS - fixed);
  const wished = Math.max(MIN_MENU_COLUMNS, Math.round((free * menuShare) / 100));
  const both = kinds.includes('menu') && kinds.includes('order');
  // The order's minimum goes before the menu's. With 6 columns free and a share of 60 the menu
  // wishes for 4, but gets 2 so that the order has its 4.
  const menu = both ? Math.max(1, Math.min(free - MIN_ORDER_COLUMNS, wished)) : free;
  const order = both ? free - menu : free;
  return kinds.map((kind) => (kind === 'menu' ? menu : kind === 'order' ? order : kind));
}

/**
 * A piece alone in its column needs no container. An order does even when alone, since it becomes
 * four pieces.
 */
function columnContent(elements: readonly Element[]): JsonObject {
  const [{ type }] = elements as readonly [Element];
  if (elements.length === 1 && (type === 'menu' || type === 'courses' || type === 'keypad')) return { type };
  return { type: 'container', children: isOverfullButtonColumn(elements) ? inPairs(elements) : fittingStack(elements) };
}

/**
 * Decides both the width of 2 and the setting in pairs, so the two go together. A column with
 * anything besides buttons is never overfull in this sense.
 */
const isOverfullButtonColumn = (elements: readonly Element[]) =>
  elements.every(({ type }) => type === 'buttons') && !fits(stack(elements));

const fits = (nodes: readonly Placed[]) => nodes.every(({ y, h }) => y + h <= REGISTER_GRID_ROWS);

/** The ways to pay often stand last: the buttons share rows before one of them is lost below the edge. */
function fittingStack(elements: readonly Element[]) {
  // Tries one, two and three buttons beside each other and takes the first that fits. Threes are
  // used even when they run past the edge as well.
  const [whole, pairs, threes] = [stack(elements), stack(elements, 2), stack(elements, 3)];
  return [whole, pairs].find(fits) ?? threes;
}

/**
 * All boxes of the column are joined into one run, and large buttons become one row high like the
 * rest. Button 13 lands at x 6, y 6.
 */
const inPairs = (elements: readonly Element[]) =>
  elements
    .flatMap(({ buttons }) => arrayOf(buttons))
    .map((entry, index) => ({ ...buttonNode(entry), x: (index % 2) * 6, y: Math.floor(index / 2), w: 6, h: 1 }));

/**
 * An entry that is no record becomes a button without an id, and still takes up a cell.
 */
const buttonNode = (entry: unknown): JsonObject => ({ type: 'button', ...(isRecord(entry) ? entry : {}) });

const isSmallBox = ({ type, size }: Element) => type === 'buttons' && size !== 'large';
const sharesRows = (element: Element) => element.type !== 'keypad' && !isSmallBox(element);

/**
 * Rows an element needs whatever is left over. For the order that is the row with table, total and
 * send; its lines come out of the shared rows. Large boxes live on shared rows alone, hence 0.
 */
function fixedRows(element: Element, perRow: number): number {
  if (element.type === 'keypad') return KEYPAD_ROWS;
  if (element.type === 'order') return 1;
  return isSmallBox(element) ? Math.ceil(arrayOf(element.buttons).length / perRow) : 0;
}

type Placed = JsonObject & { y: number; h: number };

/** A column's elements from the top down, over its whole width, with so many buttons beside each other. */
function stack(elements: readonly Element[], perRow = 1): Placed[] {
  const taken = elements.reduce((rows, element) => rows + fixedRows(element, perRow), 0);
  // One share for each element that `sharesRows` picks, in their order, so the loop below can take
  // them off the front one by one.
  const shares = splitRows(Math.max(0, REGISTER_GRID_ROWS - taken), elements.filter(sharesRows).length);
  const nodes: Placed[] = [];
  let y = 0;
  const put = (node: JsonObject, h: number) => {
    nodes.push({ ...node, x: 0, y, w: REGISTER_GRID_COLUMNS, h });
    y += h;
  };
  for (const element of elements) {
    const share = sharesRows(element) ? shares.shift()! : 0;
    if (element.type === 'buttons') {
      const buttons = arrayOf(element.buttons);
      const w = REGISTER_GRID_COLUMNS / perRow;
      // A small box has a share of 0, and `splitRows` then gives each of its rows the minimum of
      // 1, just what `fixedRows` counted. A large box divides its share: 5 rows for 3 buttons
      // become 2, 2 and 1.
      splitRows(share, Math.ceil(buttons.length / perRow)).forEach((h, row) => {
        // With three beside each other each is 4 wide. A last row that isn't full leaves its right
        // side empty.
        const beside = buttons.slice(row * perRow, (row + 1) * perRow);
        nodes.push(...beside.map((entry, place) => ({ ...buttonNode(entry), x: place * w, y, w, h })));
        y += h;
      });
    } else if (element.type === 'order') {
      // Must come before the three pieces below: `put` moves `y` to the row under the lines, which
      // they share, so `y` goes up just once after them.
      put({ type: 'lines' }, share);
      nodes.push(
        { type: 'table', x: 0, y, w: 3, h: 1 },
        { type: 'total', x: 3, y, w: 6, h: 1 },
        { type: 'send', x: 9, y, w: 3, h: 1 },
      );
      y += 1;
    } else {
      put({ type: element.type }, element.type === 'keypad' ? KEYPAD_ROWS : share);
    }
  }
  return nodes;
}

/** The first ones take what doesn't divide; nobody gets less than a row. */
const splitRows = (rows: number, count: number): number[] =>
  Array.from({ length: count }, (_, index) => Math.max(1, Math.floor(rows / count) + (index < rows % count ? 1 : 0)));
