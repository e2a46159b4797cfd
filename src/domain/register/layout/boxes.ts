import type { RegisterRect } from './grid';
import type { RegisterLeaf, RegisterNode } from './register-layout';

/** The canvas that the wide layout fills. All lengths are dp and never rounded. */
export interface RegisterScreenSize {
  widthDp: number;
  heightDp: number;
}

export interface RegisterBox extends RegisterScreenSize {
  leftDp: number;
  topDp: number;
}

export interface RegisterPieceRect extends RegisterBox {
  piece: RegisterLeaf;
  path: readonly number[];
}

export declare function resolveRegisterRects(
  nodes: readonly RegisterNode[],
  screen: RegisterScreenSize,
): RegisterPieceRect[];
export type _Rect = RegisterRect;
