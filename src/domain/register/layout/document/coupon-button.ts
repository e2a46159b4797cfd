/*
 * Puts a coupon button into a raw layout document that has none, on the grid and on the phone
 * layout independently of each other. On the grid, `containersOf` lists the places that can hold
 * buttons, `findSlot` picks one and works out its new children, and `withChildrenAt` writes them
 * back along the path to that container. On the phone, `withCouponOnTop` adds the button to the
 * top section. The input is never changed: what lies on the way to a change is copied and the rest
 * is shared, so callers can compare by identity to learn whether anything was added.
 */
import { isRecord, type JsonObject } from '../../../json';
import { REGISTER_GRID_COLUMNS, REGISTER_GRID_ROWS, registerRectsOverlap, type RegisterRect } from '../grid';
import { resolveNarrowLayout } from '../narrow-layout';
import type { RegisterLayout } from '../register-layout';
import { arrayOf, elementsOf, rawRect, registerRectIn } from './raw-nodes';
import { isRegisterLayoutV1, upgradeRegisterLayoutV1 } from './upgrade-v1';

// Coupons came after many businesses had drawn their register: every layout without the button gets one.

const COUPON = { id: 'coupon' };

/** The document with a coupon button where there is room for one; the document itself when nothing was added. */
export function withCouponButton(value: unknown): unknown {
  if (!isRecord(value)) return value;
  // Old columns have no grid to search, so they are upgraded first. The upgrade reaches the caller
  // only if a coupon was added to it.
  const layout = isRegisterLayoutV1(value) ? upgradeRegisterLayoutV1(value) : value;
  const added: JsonObject = {};
  // Without this check a second pass over the same document would add another coupon.
  if (isRecord(layout.root) && Array.isArray(layout.root.children) && !holdsCoupon(layout.root.children)) {
    const slot = findSlot(layout.root.children);
    if (slot) added.root = withChildrenAt(layout.root, slot.path, slot.children);
  }
  if (isRecord(layout.narrow) && !showsCoupon(layout.narrow)) added.narrow = withCouponOnTop(layout.narrow);
  return Object.keys(added).length > 0 ? { ...layout, ...added } : value;
}

/** The layout with a coupon button on its phone register too, whether drawn or derived. */
export function withCouponInNarrow(layout: RegisterLayout): RegisterLayout {
  const narrow = resolveNarrowLayout(layout);
  // Handing back `layout` itself leaves a derived phone layout derived; storing `narrow` here
  // would freeze it as if it had been drawn.
  return showsCoupon(narrow) ? layout : { ...layout, narrow: withCouponOnTop(narrow) };
}

type PlacedButton = JsonObject & RegisterRect;

/**
 * The rect needs whole numbers of a valid size, but isn't held against the edges of its container.
 */
const isPlacedButton = (node: unknown): node is PlacedButton =>
  isRecord(node) && node.type === 'button' && rawRect(node) !== null;

const isDiscount = (node: unknown): node is PlacedButton => isPlacedButton(node) && node.id === 'mode_discount';

/**
 * Looks through nested containers without asking for a rect, so a coupon that has no valid place
 * still counts as present.
 */
const holdsCoupon = (nodes: readonly unknown[]): boolean =>
  nodes.some((node) => {
    if (!isRecord(node)) return false;
    return node.type === 'container'
      ? holdsCoupon(arrayOf(node.children))
      : node.type === 'button' && node.id === COUPON.id;
  });

/**
 * `path` holds the child index at each level from the root, and is empty for the root itself.
 * `rows` is the height that the children may fill, counted from the container's own top.
 */
interface Container {
  path: readonly number[];
  rows: number;
  children: readonly unknown[];
}

/** The root's list, then every container that has a place on the grid. */
const containersOf = (children: readonly unknown[], rows: number, path: readonly number[] = []): Container[] => [
  { path, rows, children },
  ...children.flatMap((node, index) => {
    // A container that reaches outside its parent is left out with everything in it, which also
    // keeps the search in `inFreeCell` within the rows of the grid.
    const rect = isRecord(node) && node.type === 'container' ? registerRectIn(node, rows) : null;
    return rect ? containersOf(arrayOf((node as JsonObject).children), rect.h, [...path, index]) : [];
  }),
];

/** The container that takes the coupon, with its new children: beside the amount discount, else wherever there is room. */
function findSlot(root: readonly unknown[]): Container | null {
  const containers = containersOf(root, REGISTER_GRID_ROWS);
  // Parents come before their children in the list, so a discount that stands directly on the root
  // wins over one in a container.
  const home = containers.find(({ children }) => children.some(isDiscount));
  const discount = home?.children.find(isDiscount);
  // A free cell is preferred because it moves nothing; other buttons are squeezed only when the
  // discount's own container is full.
  const near = home && discount && (inFreeCell(home, discount) ?? squeezedUnder(home, discount));
  if (near) return { ...home, children: near };
  for (const container of containers) {
    // The first button with a rect lends its size to the coupon. The discount's container was
    // tried above, and a list without such a button is passed over.
    const model = container === home ? undefined : container.children.find(isPlacedButton);
    const children = model && inFreeCell(container, model);
    if (children) return { ...container, children };
  }
  return null;
}

const couponNode = ({ x, y, w, h }: RegisterRect): PlacedButton => ({ type: 'button', ...COUPON, x, y, w, h });

/**
 * Tries the cells row by row from the top left, at the size given, and appends the coupon to a new
 * list. With a 4×2 button at 0,0 in 2 rows, x 0 to 3 collide and the coupon lands at 4,0. A size
 * wider than the grid or taller than the rows finds nothing.
 */
function inFreeCell({ rows, children }: Container, { w, h }: RegisterRect): readonly unknown[] | null {
  for (let y = 0; y + h <= rows; y++) {
    for (let x = 0; x + w <= REGISTER_GRID_COLUMNS; x++) {
      const coupon = couponNode({ x, y, w, h });
      if (!hitsAnother(coupon, children)) return [...children, coupon];
    }
  }
  return null;
}

/** Makes a row right under the discount by taking it from the first tall button below. */
function squeezedUnder({ rows, children }: Container, discount: RegisterRect): readonly unknown[] | null {
  // One row high whatever the height of the discount, since one row is all that the tall button
  // gives up.
  const coupon = couponNode({ x: discount.x, y: discount.y + discount.h, w: discount.w, h: 1 });
  // Below means starting at the coupon's row or lower and sharing a column with it. Under a
  // discount on columns 0 to 5, a button at x 6 is not below.
  const isBelow = (node: unknown): node is PlacedButton =>
    isPlacedButton(node) && node.y >= coupon.y && node.x < coupon.x + coupon.w && coupon.x < node.x + node.w;
  // The filters have already made a new list, so sorting it leaves the order of the document
  // alone.
  const [tall] = children
    .filter(isBelow)
    .filter(({ h }) => h > 1)
    .sort((a, b) => a.y - b.y);
  if (!tall) return null;

  // Collects the very objects that go into `squeezed`, because `hitsAnother` tells a button from
  // its neighbours by identity.
  const changed = [coupon];
  const moveDown = (button: PlacedButton) => {
    // The tall button starts a row later and is a row shorter, so its bottom edge stays: y 2, h 2
    // and y 3, h 1 both end at row 4. What lies beneath it needn't move.
    const moved = { ...button, y: button.y + 1, h: button === tall ? button.h - 1 : button.h };
    changed.push(moved);
    return moved;
  };
  const squeezed = [...children.map((node) => (isBelow(node) && node.y <= tall.y ? moveDown(node) : node)), coupon];
  // Only nodes that moved can cause a new collision, but each is held against the whole list,
  // containers and other pieces included. One collision, or one bottom edge past the last row,
  // rejects the squeeze.
  return changed.every((button) => button.y + button.h <= rows && !hitsAnother(button, squeezed)) ? squeezed : null;
}

/**
 * A node whose rect can't be read takes no room here.
 */
const hitsAnother = (button: PlacedButton, nodes: readonly unknown[]) =>
  nodes.some((node) => {
    const rect = node === button ? null : rawRect(node);
    return rect !== null && registerRectsOverlap(rect, button);
  });

/**
 * Copies each level on the path and replaces the children at its end. For path [1, 0] the root and
 * its child 1 are copied, then child 0 of that one gets the new list. The indexes must come from
 * the same tree, as `containersOf` gives them.
 */
function withChildrenAt(parent: JsonObject, path: readonly number[], children: readonly unknown[]): JsonObject {
  const [index, ...rest] = path;
  if (index === undefined) return { ...parent, children };
  const siblings = arrayOf(parent.children).map((node, place) =>
    place === index ? withChildrenAt(node as JsonObject, rest, children) : node,
  );
  return { ...parent, children: siblings };
}

const isButtonsBox = (element: unknown): element is JsonObject => isRecord(element) && element.type === 'buttons';

const showsCoupon = ({ top, tabs }: { top?: unknown; tabs?: unknown }) =>
  [top, ...arrayOf(tabs)]
    .flatMap((section) => elementsOf(section) ?? [])
    .filter(isButtonsBox)
    .some(({ buttons }) => arrayOf(buttons).some((button) => isRecord(button) && button.id === COUPON.id));

/**
 * Only the first box of buttons is completed; when there is none, a small one is added after the
 * other elements. It doesn't look for an existing coupon, so `showsCoupon` has to be asked first.
 */
function withCouponOnTop<Narrow extends { top?: unknown }>(narrow: Narrow): Narrow {
  const elements = elementsOf(narrow.top) ?? [];
  const box = elements.find(isButtonsBox);
  const completed = box
    ? elements.map((element) => (element === box ? { ...box, buttons: [...arrayOf(box.buttons), COUPON] } : element))
    : [...elements, { type: 'buttons', size: 'small', buttons: [COUPON] }];
  // Other members of `top` are kept, and a `top` that is no record is replaced by one that holds
  // just the elements.
  return { ...narrow, top: { ...(isRecord(narrow.top) ? narrow.top : {}), elements: completed } };
}
