/*
 * Turns an unknown value into a layout that keeps the rules, dropping what breaks them instead of
 * failing. Old columns are upgraded first, then the grid is read depth first by `readNodes` and
 * `readNode`, which call each other for containers. One `seen` set goes through that whole walk:
 * it keeps pieces and buttons unique, and in the end tells whether the essential pieces are there.
 * The phone layout and the appearance are read apart from the grid, and a fault in them never
 * costs the grid.
 */
import { isRecord, type JsonObject } from '../../../json';
import {
  REGISTER_BUTTON_STYLES,
  REGISTER_TEXT_SIZES,
  REGISTER_TEXT_ZONES,
  REGISTER_TILE_GROUPS,
  type RegisterAppearance,
} from '../appearance';
import {
  isModeButtonId,
  REGISTER_BUTTON_DISPLAYS,
  REGISTER_BUTTON_GROUPS,
  REGISTER_BUTTON_TONES,
  REGISTER_ICON_IDS,
  REGISTER_PREBILL_MODES,
  REGISTER_PRINT_BUTTON_IDS,
  REGISTER_PRINT_OPTIONS,
  type RegisterButtonConfig,
} from '../buttons';
import { REGISTER_GRID_ROWS, REGISTER_MAX_CONTAINER_DEPTH, registerRectsOverlap, type RegisterRect } from '../grid';
import { REGISTER_ESSENTIAL_PIECES } from '../pieces';
import {
  REGISTER_LAYOUT_VERSION,
  type NarrowElement,
  type NarrowLayout,
  type NarrowTab,
  type RegisterLayout,
  type RegisterNode,
} from '../register-layout';
import { arrayOf, elementsOf, isButtonId, isOneOf, isPieceType, isValidLabel, registerRectIn } from './raw-nodes';
import { isRegisterLayoutV1, upgradeRegisterLayoutV1 } from './upgrade-v1';

/**
 * A register must open whatever the back office sent: a value that breaks a rule is dropped, and the rest stands.
 * Null when too little is left to sell with, or when the layout is of a newer format.
 */
export function parseRegisterLayoutTolerant(value: unknown): RegisterLayout | null {
  // A version that is missing or no number doesn't count as newer and is read on.
  if (!isRecord(value) || (typeof value.version === 'number' && value.version > REGISTER_LAYOUT_VERSION)) return null;
  const { root, narrow, appearance } = isRegisterLayoutV1(value) ? upgradeRegisterLayoutV1(value) : value;
  // A name enters the set only when its node is kept, so the check on the essential pieces can
  // rely on it.
  const seen = new Set<string>();
  const children = readNodes(isRecord(root) ? root.children : null, REGISTER_GRID_ROWS, 0, seen);
  if (!REGISTER_ESSENTIAL_PIECES.every((type) => seen.has(type))) return null;
  return withoutGaps({
    version: REGISTER_LAYOUT_VERSION,
    root: { children },
    narrow: readNarrow(narrow),
    appearance: readAppearance(appearance),
  });
}

function readNodes(list: unknown, rows: number, depth: number, seen: Set<string>): RegisterNode[] {
  const nodes: RegisterNode[] = [];
  for (const entry of arrayOf(list)) {
    const rect = registerRectIn(entry, rows);
    // Earlier siblings win. The place is checked before `readNode` records a name: the other way
    // round, a piece dropped for overlapping would also block a later, well placed one of its
    // kind. A dropped entry takes no room from those after it.
    if (!rect || nodes.some((sibling) => registerRectsOverlap(sibling, rect))) continue;
    const node = readNode(entry as JsonObject, rect, depth, seen);
    if (node) nodes.push(node);
  }
  return nodes;
}

/**
 * A container is a grid of its own, with the full number of columns and as many rows as it is
 * high. Its children are placed from its top left corner, so a child with h 12 can't stay in a
 * container with h 2.
 */
function readNode(entry: JsonObject, rect: RegisterRect, depth: number, seen: Set<string>): RegisterNode | null {
  const { type } = entry;
  if (type === 'container') {
    // Refused before its children are read, so their names stay free for nodes further on.
    if (depth >= REGISTER_MAX_CONTAINER_DEPTH) return null;
    const children = readNodes(entry.children, rect.h, depth + 1, seen);
    // An empty container is dropped, and since children are read first, a chain of containers with
    // nothing at its end disappears as a whole.
    return children.length > 0 ? { type, ...rect, children } : null;
  }
  if (!isPieceType(type)) return null;
  if (type !== 'button') return isFirst(type, seen) ? { type, ...rect } : null;
  const button = readButton(entry);
  // The send piece and the send button bear one name, and a register may have both.
  return button && isFirst(`button ${button.id}`, seen) ? { type, ...rect, button } : null;
}

/**
 * Records the name as well as asking for it, so a second call with the same name is false. Call it
 * last, once nothing else can reject the node.
 */
function isFirst(name: string, seen: Set<string>): boolean {
  if (seen.has(name)) return false;
  seen.add(name);
  return true;
}

/**
 * Serves grid nodes and phone boxes alike, so it doesn't look at the place. Only an unknown id
 * loses the button; any other invalid member is left out and the button stays.
 */
function readButton(value: unknown): RegisterButtonConfig | null {
  if (!isRecord(value) || !isButtonId(value.id)) return null;
  const { id, label, icon, display, tone, print, prebillMode } = value;
  const showsGlyph = isModeButtonId(id);
  // Each member is set first and the undefined ones are removed together, so an absent member in
  // the result means that no valid choice was made.
  return withoutGaps({
    id,
    label: isValidLabel(label) ? label.trim() : undefined,
    icon: showsGlyph ? undefined : oneOf(REGISTER_ICON_IDS, icon),
    display: showsGlyph ? undefined : oneOf(REGISTER_BUTTON_DISPLAYS, display),
    tone: oneOf(REGISTER_BUTTON_TONES, tone),
    print: REGISTER_PRINT_BUTTON_IDS.includes(id) ? choices(print, REGISTER_PRINT_OPTIONS, [true, false]) : undefined,
    prebillMode: id === 'prebill' ? oneOf(REGISTER_PREBILL_MODES, prebillMode) : undefined,
  });
}

/**
 * Builds a new element from known members, so extra ones don't get through. A box is worth keeping
 * only with at least one readable button, and any size but 'large' reads as small.
 */
function readElement(value: unknown): NarrowElement | null {
  if (!isRecord(value)) return null;
  const { type, size } = value;
  if (isOneOf(['menu', 'order', 'keypad', 'courses'] as const, type)) return { type };
  if (type !== 'buttons') return null;
  const buttons = arrayOf(value.buttons).flatMap((entry) => readButton(entry) ?? []);
  return buttons.length > 0 ? { type, size: size === 'large' ? 'large' : 'small', buttons } : null;
}

export const isDrawnElement = (value: unknown) => readElement(value) !== null;

const readElements = (section: unknown): NarrowElement[] =>
  (elementsOf(section) ?? []).flatMap((element) => readElement(element) ?? []);

const hold = (elements: readonly NarrowElement[], type: NarrowElement['type']) =>
  elements.some((element) => element.type === type);

/**
 * Null stands for a phone layout to be derived. A drawn one needs the order in its top section and
 * the menu in one of its tabs, or it couldn't be sold with.
 */
function readNarrow(value: unknown): NarrowLayout | null {
  if (!isRecord(value)) return null;
  const top = readElements(value.top);
  if (!hold(top, 'order')) return null;
  const tabs: NarrowTab[] = [];
  for (const tab of arrayOf(value.tabs)) {
    // A tab without a valid label rejects the whole phone layout, whereas a tab whose elements are
    // all unreadable is just skipped.
    if (!isRecord(tab) || !isValidLabel(tab.label)) return null;
    const elements = readElements(tab);
    if (elements.length > 0) tabs.push({ label: tab.label.trim(), elements });
  }
  return tabs.some(({ elements }) => hold(elements, 'menu')) ? { top: { elements: top }, tabs } : null;
}

function readAppearance(value: unknown): RegisterAppearance | undefined {
  if (!isRecord(value)) return undefined;
  // The count of keys below works only because groups without a valid choice are removed here;
  // left in as undefined, they would still count.
  const appearance: RegisterAppearance = withoutGaps({
    textSize: choices(value.textSize, ['general', ...REGISTER_TEXT_ZONES], REGISTER_TEXT_SIZES),
    buttonStyle: choices(value.buttonStyle, REGISTER_BUTTON_GROUPS, REGISTER_BUTTON_STYLES),
    tileStyle: choices(value.tileStyle, REGISTER_TILE_GROUPS, REGISTER_BUTTON_STYLES),
  });
  return Object.keys(appearance).length > 0 ? appearance : undefined;
}

const oneOf = <Value>(values: readonly Value[], value: unknown) => (isOneOf(values, value) ? value : undefined);

/** The members whose value is an allowed one; undefined when there is none. */
function choices<Key extends string, Value>(record: unknown, keys: readonly Key[], values: readonly Value[]) {
  if (!isRecord(record)) return undefined;
  // Asks whether the value is in the list, not whether it is truthy, so a `false` among the print
  // options is kept.
  const valid = keys.filter((key) => isOneOf(values, record[key]));
  if (valid.length === 0) return undefined;
  return Object.fromEntries(valid.map((key) => [key, record[key]])) as { [key in Key]?: Value };
}

/** A member that is there but undefined would override a default it is spread over. */
const withoutGaps = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;
