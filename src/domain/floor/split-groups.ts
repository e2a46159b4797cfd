import { compareItalian } from '../catalogue/italian-order';
import { autoShapePosition, FLOOR_DEFAULT_SHAPE_SIZE } from './canvas-geometry';
import type { FloorTableView } from './floor-table';

/** The parts of a split table, drawn as one shape. */
export interface SplitGroup<Table> {
  parentId: string;
  parentName: string;
  x: number;
  y: number;
  width: number;
  height: number;
  parts: Table[];
}

/** A group stands where its first part stands among the tables. */
export function layoutSplitGroups<Table extends FloorTableView>(
  tables: readonly Table[],
): { tables: readonly Table[]; groups: SplitGroup<Table>[] } {
  if (!tables.some(splitParentOf)) return { tables, groups: [] };
  const singles: Table[] = [];
  const groups = new Map<string, SplitGroup<Table>>();
  for (const table of tables) {
    const { left, top } = autoShapePosition(singles.length + groups.size);
    const parent = splitParentOf(table);
    if (!parent) {
      singles.push({ ...table, x: table.x ?? left, y: table.y ?? top });
      continue;
    }
    const group = groups.get(parent.id);
    if (group) {
      group.parts.push(table);
      continue;
    }
    groups.set(parent.id, {
      parentId: parent.id,
      parentName: parent.name,
      x: parent.x ?? left,
      y: parent.y ?? top,
      width: parent.width ?? FLOOR_DEFAULT_SHAPE_SIZE,
      height: parent.height ?? FLOOR_DEFAULT_SHAPE_SIZE,
      parts: [table],
    });
  }
  for (const { parts } of groups.values()) parts.sort(byName);
  return { tables: singles, groups: [...groups.values()] };
}

/** The cloud lists the parts of a table as it has them, and T4B comes after T4A. */
export const byName = (a: { name: string }, b: { name: string }): number => compareItalian(a.name, b.name);

const splitParentOf = ({ kind, splitParent }: FloorTableView) => (kind === 'split_leaf' ? splitParent : null);

type SplitPart = Pick<FloorTableView, 'name' | 'hasOpenOrder'>;

export function summarizeSplitGroup(parts: readonly SplitPart[]) {
  const busyPartNames = parts.filter(({ hasOpenOrder }) => hasOpenOrder).map(({ name }) => name);
  return {
    partCount: parts.length,
    openCount: busyPartNames.length,
    busyPartNames,
    active: busyPartNames.length > 0,
  };
}
