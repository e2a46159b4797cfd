import { REGISTER_GRID_COLUMNS, REGISTER_GRID_ROWS, REGISTER_PIECE_GAP_DP, type RegisterRect } from './grid';
import type { RegisterLeaf, RegisterNode } from './register-layout';

// Every length here is in dp and never rounded: neighbours that round apart would leave a seam.

/** The canvas that the wide layout fills. */
export interface RegisterScreenSize {
  widthDp: number;
  heightDp: number;
}

export interface RegisterBox extends RegisterScreenSize {
  leftDp: number;
  topDp: number;
}

/** Where a list's cell 0,0 stands, and how large its cells are. */
export interface RegisterFrame {
  leftDp: number;
  topDp: number;
  cellDp: number;
  rowDp: number;
}

/** Lets the same geometry place parsed layouts and documents that nobody has checked yet. */
export interface RegisterNodeReader<Node> {
  /** Null when the node has no place; what is inside it has none either. */
  rect(node: Node): RegisterRect | null;
  /** Null for a leaf. */
  children(node: Node): readonly Node[] | null;
}

export interface RegisterLeafBox<Node> {
  node: Node;
  /** The indices that lead from the root's list to the node. */
  path: readonly number[];
  box: RegisterBox;
}

export interface RegisterPieceRect extends RegisterBox {
  piece: RegisterLeaf;
  path: readonly number[];
}

export const REGISTER_NODE_READER: RegisterNodeReader<RegisterNode> = {
  rect: (node) => node,
  children: (node) => (node.type === 'container' ? node.children : null),
};

const INSET_DP = REGISTER_PIECE_GAP_DP / 2;

const rootFrame = ({ widthDp, heightDp }: RegisterScreenSize): RegisterFrame => ({
  leftDp: INSET_DP,
  topDp: INSET_DP,
  cellDp: Math.max(0, widthDp - REGISTER_PIECE_GAP_DP) / REGISTER_GRID_COLUMNS,
  rowDp: Math.max(0, heightDp - REGISTER_PIECE_GAP_DP) / REGISTER_GRID_ROWS,
});

const cellBox = (frame: RegisterFrame, { x, y, w, h }: RegisterRect): RegisterBox => ({
  leftDp: frame.leftDp + x * frame.cellDp,
  topDp: frame.topDp + y * frame.rowDp,
  widthDp: w * frame.cellDp,
  heightDp: h * frame.rowDp,
});

const childFrame = ({ rowDp }: RegisterFrame, { leftDp, topDp, widthDp }: RegisterBox): RegisterFrame => ({
  leftDp,
  topDp,
  cellDp: widthDp / REGISTER_GRID_COLUMNS,
  rowDp,
});

/** The box without its share of the gap to the neighbours. */
export const registerInsetBox = ({ leftDp, topDp, widthDp, heightDp }: RegisterBox): RegisterBox => ({
  leftDp: leftDp + INSET_DP,
  topDp: topDp + INSET_DP,
  widthDp: Math.max(0, widthDp - REGISTER_PIECE_GAP_DP),
  heightDp: Math.max(0, heightDp - REGISTER_PIECE_GAP_DP),
});

/** The leaves that have a place, in the order of the tree. */
export function registerLayoutBoxes<Node>(
  nodes: readonly Node[],
  screen: RegisterScreenSize,
  reader: RegisterNodeReader<Node>,
): RegisterLeafBox<Node>[] {
  const leaves: RegisterLeafBox<Node>[] = [];
  const place = (list: readonly Node[], frame: RegisterFrame, parent: readonly number[]) =>
    list.forEach((node, index) => {
      const rect = reader.rect(node);
      if (!rect) return;
      const box = cellBox(frame, rect);
      const path = [...parent, index];
      const children = reader.children(node);
      if (children) place(children, childFrame(frame, box), path);
      else leaves.push({ node, path, box: registerInsetBox(box) });
    });
  place(nodes, rootFrame(screen), []);
  return leaves;
}

export const resolveRegisterRects = (nodes: readonly RegisterNode[], screen: RegisterScreenSize): RegisterPieceRect[] =>
  registerLayoutBoxes(nodes, screen, REGISTER_NODE_READER).map(({ node, path, box }) => ({
    ...box,
    piece: node as RegisterLeaf,
    path,
  }));

function follow<Node>(
  nodes: readonly Node[],
  path: readonly number[],
  screen: RegisterScreenSize,
  reader: RegisterNodeReader<Node>,
): { box: RegisterBox | null; frame: RegisterFrame | null } | null {
  let list: readonly Node[] | null = nodes;
  let frame = rootFrame(screen);
  let box: RegisterBox | null = null;
  for (const index of path) {
    const node: Node | undefined = list?.[index];
    const rect = node === undefined ? null : reader.rect(node);
    if (node === undefined || !rect) return null;
    box = cellBox(frame, rect);
    list = reader.children(node);
    if (list) frame = childFrame(frame, box);
  }
  return { box, frame: list && frame };
}

/** The whole cell of a node, gap included. */
export const registerBoxAtPath = <Node>(
  nodes: readonly Node[],
  path: readonly number[],
  screen: RegisterScreenSize,
  reader: RegisterNodeReader<Node>,
): RegisterBox | null => follow(nodes, path, screen, reader)?.box ?? null;

/** The frame in which a container places its children; the root's for an empty path. */
export const registerFrameAtPath = <Node>(
  nodes: readonly Node[],
  path: readonly number[],
  screen: RegisterScreenSize,
  reader: RegisterNodeReader<Node>,
): RegisterFrame | null => follow(nodes, path, screen, reader)?.frame ?? null;

/**
 * Where a product is edited while the menu stays in sight: over the whole container of the order lines, or over the
 * lines alone when the menu stands in there with them.
 */
export function registerEditCardBox(nodes: readonly RegisterNode[], screen: RegisterScreenSize): RegisterBox | null {
  const pieces = resolveRegisterRects(nodes, screen);
  const lines = pieces.find(({ piece }) => piece.type === 'lines');
  if (!lines) return null;
  const container = lines.path.slice(0, -1);
  const holdsMenu = pieces.some(
    ({ piece, path }) => piece.type === 'menu' && container.every((index, depth) => path[depth] === index),
  );
  const covered = container.length === 0 || holdsMenu ? lines.path : container;
  const box = registerBoxAtPath(nodes, covered, screen, REGISTER_NODE_READER);
  return box && registerInsetBox(box);
}

const PRODUCT_TILE_DP = 175;

/** Product columns of a menu panel. */
export const menuGridColumns = (widthDp: number) => Math.min(6, Math.max(2, Math.round(widthDp / PRODUCT_TILE_DP)));
