import { isRecord, parseJson, type JsonObject } from '../../domain/json';
import { registerLayoutBoxes, type RegisterLeafBox, type RegisterNodeReader } from '../../domain/register/layout/boxes';
import { isModeButtonId, REGISTER_BUTTON_DEFAULTS, type RegisterButtonId } from '../../domain/register/layout/buttons';
import {
  REGISTER_GRID_ROWS,
  REGISTER_MAX_CONTAINER_DEPTH,
  REGISTER_MIN_TARGET_DP,
  registerRectsOverlap,
  type RegisterRect,
} from '../../domain/register/layout/grid';
import {
  REGISTER_OPTIONAL_PIECES,
  REGISTER_PIECE_MIN,
  REGISTER_REQUIRED_PIECES,
  type RegisterPieceType,
} from '../../domain/register/layout/pieces';
import { REGISTER_LAYOUT_VERSION, type RegisterElementType } from '../../domain/register/layout/register-layout';
import {
  arrayOf,
  elementsOf,
  isButtonId,
  isPieceType,
  isRegisterElementType,
  isRegisterKnownNode,
  isValidLabel,
  rawRect,
  REGISTER_RAW_NODE_READER,
  registerRectIn,
} from '../../domain/register/layout/document/raw-nodes';
import { isRegisterLayoutV1, upgradeRegisterLayoutV1 } from '../../domain/register/layout/document/upgrade-v1';

export const REGISTER_LAYOUT_MAX_BYTES = 32_768;
export const REGISTER_LAYOUT_MAX_TABS = 4;

/** The screen on which every piece must be large enough. */
export const REGISTER_REFERENCE_SCREEN = { widthDp: 1280, heightDp: 720 } as const;

type Path = readonly (string | number)[];

export type RegisterLayoutIssueCode =
  | 'too_large'
  | 'invalid_json'
  | 'not_an_object'
  | 'bad_version'
  | 'empty_container'
  | 'out_of_bounds'
  | 'overlap'
  | 'too_deep'
  | 'bad_label'
  | `${Exclude<RegisterPieceType, 'button'>}_count`
  | 'duplicate_button'
  | 'mode_without_keypad'
  | 'too_small'
  | 'narrow_top'
  | 'narrow_tabs_count'
  | 'narrow_tab_label'
  | 'empty_buttons'
  | 'narrow_menu_count'
  | 'order_count'
  | 'narrow_duplicate_button'
  | 'no_payment_button'
  | `no_${(typeof REGISTER_OPTIONAL_PIECES)[number]}`;

export interface RegisterLayoutIssue {
  code: RegisterLayoutIssueCode;
  /** Keys and indices from the document's top to the faulty value; empty for the whole document. */
  path: Path;
}

export type RegisterLayoutCheck =
  | { ok: false; issues: readonly RegisterLayoutIssue[] }
  | { ok: true; warnings: readonly RegisterLayoutIssue[] };

const refused = (code: RegisterLayoutIssueCode, ...path: Path): RegisterLayoutCheck => ({
  ok: false,
  issues: [{ code, path }],
});

export function validateRegisterLayoutJson(text: string): RegisterLayoutCheck {
  if (new TextEncoder().encode(text).length > REGISTER_LAYOUT_MAX_BYTES) return refused('too_large');
  const value = parseJson(text);
  return value === undefined ? refused('invalid_json') : validateRegisterLayout(value);
}

/** Names everything that is wrong with a layout, where the till's own reader would quietly drop it. */
export function validateRegisterLayout(value: unknown): RegisterLayoutCheck {
  if (!isRecord(value)) return refused('not_an_object');
  const layout = isRegisterLayoutV1(value) ? upgradeRegisterLayoutV1(value) : value;
  if (layout.version !== REGISTER_LAYOUT_VERSION) return refused('bad_version', 'version');

  const tree = surveyRoot(layout.root);
  const narrow = layout.narrow == null ? new Survey<RegisterElementType>() : surveyNarrow(layout.narrow);
  const issues = [...tree.issues, ...narrow.issues];
  if (issues.length > 0) return { ok: false, issues };

  const warnings: RegisterLayoutIssue[] = [];
  const takesPayment = [...tree.buttons, ...narrow.buttons].some(({ id }) => REGISTER_BUTTON_DEFAULTS[id].payment);
  if (!takesPayment) warnings.push({ code: 'no_payment_button', path: [] });
  for (const type of REGISTER_OPTIONAL_PIECES) {
    if (tree.count(type) === 0) warnings.push({ code: `no_${type}`, path: ['root'] });
  }
  return { ok: true, warnings };
}

/** What a part of a document holds, and what is wrong in it. */
class Survey<Type extends string> {
  readonly issues: RegisterLayoutIssue[] = [];
  readonly found: { type: Type; path: Path }[] = [];
  readonly buttons: { id: RegisterButtonId; path: Path }[] = [];

  report(code: RegisterLayoutIssueCode, ...path: Path) {
    this.issues.push({ code, path });
  }

  count(type: Type) {
    return this.found.filter((piece) => piece.type === type).length;
  }

  addButton(button: JsonObject, id: RegisterButtonId, path: Path) {
    if ('label' in button && !isValidLabel(button.label)) this.report('bad_label', ...path, 'label');
    this.buttons.push({ id, path });
  }

  checkButtons(hasKeypad: boolean, duplicate: 'duplicate_button' | 'narrow_duplicate_button') {
    const seen = new Set<RegisterButtonId>();
    for (const { id, path } of this.buttons) {
      if (seen.has(id)) this.report(duplicate, ...path);
      if (isModeButtonId(id) && !hasKeypad) this.report('mode_without_keypad', ...path);
      seen.add(id);
    }
  }
}

function surveyRoot(root: unknown): Survey<RegisterPieceType> {
  const tree = new Survey<RegisterPieceType>();
  if (!isRecord(root)) {
    tree.report('not_an_object', 'root');
    return tree;
  }
  surveyNodes(tree, root.children, REGISTER_GRID_ROWS, ['root'], 0);
  const hasSoundGrid = tree.issues.every(({ code }) => code === 'bad_label');
  for (const type of REGISTER_REQUIRED_PIECES) if (tree.count(type) !== 1) tree.report(`${type}_count`, 'root');
  for (const type of [...REGISTER_OPTIONAL_PIECES, 'keypad', 'courses'] as const) {
    if (tree.count(type) > 1) tree.report(`${type}_count`, 'root');
  }
  tree.checkButtons(tree.count('keypad') > 0, 'duplicate_button');
  if (hasSoundGrid) {
    for (const path of registerTooSmallPaths(arrayOf(root.children))) {
      tree.report('too_small', 'root', ...path.flatMap((index) => ['children', index]));
    }
  }
  return tree;
}

function surveyNodes(tree: Survey<RegisterPieceType>, list: unknown, rows: number, parent: Path, depth: number) {
  const nodes = arrayOf(list);
  if (nodes.length === 0) tree.report('empty_container', ...parent);
  const placed: RegisterRect[] = [];
  nodes.forEach((node, index) => {
    if (!isRegisterKnownNode(node)) return;
    const path = [...parent, 'children', index];
    const rect = registerRectIn(node, rows);
    if (!rect) {
      tree.report('out_of_bounds', ...path);
      return;
    }
    if (placed.some((sibling) => registerRectsOverlap(sibling, rect))) tree.report('overlap', ...path);
    placed.push(rect);
    if (node.type !== 'container') {
      tree.found.push({ type: node.type, path });
      if (node.type === 'button') tree.addButton(node, node.id, path);
    } else if (depth >= REGISTER_MAX_CONTAINER_DEPTH) {
      tree.report('too_deep', ...path);
    } else {
      surveyNodes(tree, node.children, rect.h, path, depth + 1);
    }
  });
}

function surveyNarrow(value: unknown): Survey<RegisterElementType> {
  const narrow = new Survey<RegisterElementType>();
  if (!isRecord(value)) {
    narrow.report('not_an_object', 'narrow');
    return narrow;
  }
  surveyElements(narrow, value.top, ['narrow', 'top']);
  const onTop = narrow.found.length;
  const boxes = narrow.count('buttons');
  if (narrow.count('order') !== 1 || boxes > 1 || onTop !== 1 + boxes) narrow.report('narrow_top', 'narrow', 'top');

  const tabs = arrayOf(value.tabs);
  if (tabs.length < 1 || tabs.length > REGISTER_LAYOUT_MAX_TABS) narrow.report('narrow_tabs_count', 'narrow', 'tabs');
  tabs.forEach((tab, index) => {
    const path = ['narrow', 'tabs', index];
    if (!isRecord(tab) || !isValidLabel(tab.label)) narrow.report('narrow_tab_label', ...path, 'label');
    surveyElements(narrow, tab, path);
  });
  const inTabs = narrow.found.slice(onTop);
  if (inTabs.filter(({ type }) => type === 'menu').length !== 1) narrow.report('narrow_menu_count', 'narrow', 'tabs');
  for (const { type, path } of inTabs) if (type === 'order') narrow.report('order_count', ...path);

  for (const type of ['keypad', 'courses'] as const) {
    if (narrow.count(type) > 1) narrow.report(`${type}_count`, 'narrow');
  }
  narrow.checkButtons(narrow.count('keypad') > 0, 'narrow_duplicate_button');
  return narrow;
}

function surveyElements(narrow: Survey<RegisterElementType>, section: unknown, parent: Path) {
  elementsOf(section)?.forEach((element, index) => {
    if (!isRecord(element) || !isRegisterElementType(element.type)) return;
    const path = [...parent, 'elements', index];
    narrow.found.push({ type: element.type, path });
    if (element.type !== 'buttons') return;
    const buttons = arrayOf(element.buttons);
    if (buttons.length === 0) narrow.report('empty_buttons', ...path);
    buttons.forEach((button, place) => {
      if (isRecord(button) && isButtonId(button.id)) narrow.addButton(button, button.id, [...path, 'buttons', place]);
    });
  });
}

const KNOWN_NODE_READER: RegisterNodeReader<unknown> = {
  rect: (node) => (isRegisterKnownNode(node) ? rawRect(node) : null),
  children: REGISTER_RAW_NODE_READER.children,
};

/** The index paths of the leaves that a finger or an eye would miss on the reference screen. */
export const registerTooSmallPaths = (nodes: readonly unknown[]): (readonly number[])[] =>
  registerLayoutBoxes(nodes, REGISTER_REFERENCE_SCREEN, KNOWN_NODE_READER)
    .filter(isTooSmall)
    .map(({ path }) => path);

function isTooSmall({ node, box }: RegisterLeafBox<unknown>): boolean {
  const { type, h } = node as JsonObject & RegisterRect;
  if (!isPieceType(type)) return false;
  const min = REGISTER_PIECE_MIN[type];
  return (
    box.widthDp < Math.max(REGISTER_MIN_TARGET_DP, min.widthDp) || box.heightDp < REGISTER_MIN_TARGET_DP || h < min.rows
  );
}
