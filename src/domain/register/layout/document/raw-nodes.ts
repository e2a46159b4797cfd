/*
 * Small checks for JSON that may have any shape, shared by the reader, the upgrade and the coupon.
 * They answer with null, false or an empty list instead of throwing, so callers can chain them
 * without checking first. Rects are read in two steps: `rawRect` asks for usable numbers, and
 * `registerRectIn` adds the edges of the list.
 */
import { isRecord, type JsonObject } from '../../../json';
import type { RegisterNodeReader } from '../boxes';
import { REGISTER_BUTTON_IDS, type RegisterButtonId } from '../buttons';
import { REGISTER_GRID_COLUMNS, type RegisterRect } from '../grid';
import { REGISTER_PIECE_TYPES, type RegisterPieceType } from '../pieces';
import { REGISTER_ELEMENT_TYPES, type RegisterElementType } from '../register-layout';

// How a layout document is read before anybody knows whether it is sound.

export const REGISTER_LAYOUT_MAX_LABEL_CHARS = 16;

/**
 * Gives the list itself and no copy; it must not be changed.
 */
export const arrayOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/**
 * Compares without conversion, so the text '75' doesn't match the number 75.
 */
export const isOneOf = <Value>(values: readonly Value[], value: unknown): value is Value =>
  (values as readonly unknown[]).includes(value);

export const isButtonId = (value: unknown): value is RegisterButtonId => isOneOf(REGISTER_BUTTON_IDS, value);
export const isPieceType = (value: unknown): value is RegisterPieceType => isOneOf(REGISTER_PIECE_TYPES, value);
export const isRegisterElementType = (value: unknown): value is RegisterElementType =>
  isOneOf(REGISTER_ELEMENT_TYPES, value);

/**
 * Spaces around the label don't count towards the limit, but the value isn't trimmed here: whoever
 * stores it has to do that.
 */
export function isValidLabel(value: unknown): value is string {
  const length = typeof value === 'string' ? value.trim().length : 0;
  return length > 0 && length <= REGISTER_LAYOUT_MAX_LABEL_CHARS;
}

type KnownNode = JsonObject &
  ({ type: 'container' | Exclude<RegisterPieceType, 'button'> } | { type: 'button'; id: RegisterButtonId });

/**
 * Looks at the type, and at the id of a button. The rect and the children of a container are left
 * to the caller.
 */
export function isRegisterKnownNode(value: unknown): value is KnownNode {
  if (!isRecord(value)) return false;
  if (value.type === 'button') return isButtonId(value.id);
  return value.type === 'container' || isPieceType(value.type);
}

/**
 * Accepts whole numbers from 0 for the corner and from 1 for the size. Text, fractions and missing
 * members give null, and other members of the node are not passed on.
 */
export function rawRect(node: unknown): RegisterRect | null {
  if (!isRecord(node)) return null;
  const { x, y, w, h } = node;
  return isWhole(x, 0) && isWhole(y, 0) && isWhole(w, 1) && isWhole(h, 1) ? { x, y, w, h } : null;
}

const isWhole = (value: unknown, least: number): value is number =>
  Number.isInteger(value) && (value as number) >= least;

/** The node's rect when it lies within a list of so many rows. */
export function registerRectIn(node: unknown, rows: number): RegisterRect | null {
  const rect = rawRect(node);
  // Ending exactly on the edge is allowed: on 12 columns x 6 with w 6 fits, and w 7 does not.
  return rect && rect.x + rect.w <= REGISTER_GRID_COLUMNS && rect.y + rect.h <= rows ? rect : null;
}

/**
 * Null tells a section without a list from one whose list is empty.
 */
export const elementsOf = (value: unknown): readonly unknown[] | null =>
  isRecord(value) && Array.isArray(value.elements) ? value.elements : null;

/**
 * Uses the rect without edges, so nodes that stick out are reported too.
 */
export const REGISTER_RAW_NODE_READER: RegisterNodeReader<unknown> = {
  rect: rawRect,
  children: (node) =>
    isRecord(node) && node.type === 'container' && Array.isArray(node.children) ? node.children : null,
};
