import type { RegisterAppearance } from './appearance';
import type { RegisterButtonConfig } from './buttons';
import type { RegisterRect } from './grid';
import type { RegisterPieceType } from './pieces';

export const REGISTER_LAYOUT_VERSION = 2;

/**
 * Where the register puts its pieces, as a business drew it. The tree holds the menu and the lines exactly once, every
 * other piece and every button id at most once; siblings don't overlap and no container is empty.
 */
export interface RegisterLayout {
  version: typeof REGISTER_LAYOUT_VERSION;
  root: { children: readonly RegisterNode[] };
  /** Null when the phone's register follows from the tree. */
  narrow: NarrowLayout | null;
  appearance?: RegisterAppearance;
}

export type RegisterNode = RegisterContainer | RegisterLeaf;
export type RegisterLeaf = RegisterPiece | RegisterButtonNode;

export interface RegisterContainer extends RegisterRect {
  type: 'container';
  children: readonly RegisterNode[];
}

export interface RegisterPiece extends RegisterRect {
  type: Exclude<RegisterPieceType, 'button'>;
}

export interface RegisterButtonNode extends RegisterRect {
  type: 'button';
  button: RegisterButtonConfig;
}

/** The register of a phone: a strip that is always shown, which holds the order, above tabs, one of which holds the menu. */
export interface NarrowLayout<Button = RegisterButtonConfig> {
  top: { elements: readonly NarrowElement<Button>[] };
  tabs: readonly NarrowTab<Button>[];
}

export interface NarrowTab<Button = RegisterButtonConfig> {
  label: string;
  elements: readonly NarrowElement<Button>[];
}

/** Unlike the tree, a phone's register may show a button more than once. */
export type NarrowElement<Button = RegisterButtonConfig> =
  | { type: 'menu' | 'order' | 'keypad' | 'courses' }
  | { type: 'buttons'; size: 'small' | 'large'; buttons: readonly Button[] };

export const REGISTER_ELEMENT_TYPES = ['menu', 'order', 'keypad', 'courses', 'buttons'] as const;
export type RegisterElementType = (typeof REGISTER_ELEMENT_TYPES)[number];
