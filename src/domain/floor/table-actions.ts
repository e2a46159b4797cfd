import type { FloorTableView } from './floor-table';
import { summarizeSplitGroup } from './split-groups';

/** Why an action on a table isn't possible now. */
export type TableActionBlock = 'not_plain' | 'has_open_order' | 'no_partner' | 'part_busy' | 'offline';

export interface TableAction {
  enabled: boolean;
  block: TableActionBlock | null;
}

export interface TableActionPlan {
  layout: 'plain' | 'joined' | 'split_part';
  join: TableAction;
  split: TableAction;
  outOfService: TableAction;
  /** Rejoins the parts of a split table, or separates joined ones. */
  undo: (TableAction & { busyPartName: string | null }) | null;
  parentName: string | null;
  cancelOrder: boolean;
}

interface Connection {
  online: boolean;
}

/** The floor is changed in the cloud; what the table itself forbids is said first. */
function tableAction(block: TableActionBlock | null, { online }: Connection): TableAction {
  const reason = block ?? (online ? null : 'offline');
  return { enabled: reason === null, block: reason };
}

export const isPlainFreeTable = ({ kind, hasOpenOrder }: FloorTableView) => kind === 'physical' && !hasOpenOrder;

export const joinCandidates = <Table extends FloorTableView>(table: FloorTableView, tables: readonly Table[]) =>
  tables.filter((other) => other.id !== table.id && other.floorId === table.floorId && isPlainFreeTable(other));

export function planTableActions(
  table: FloorTableView,
  tables: readonly FloorTableView[],
  connection: Connection,
): TableActionPlan {
  const { hasOpenOrder } = table;
  const notPlain = tableAction('not_plain', connection);
  const notPlainActions = { join: notPlain, split: notPlain, outOfService: notPlain, cancelOrder: hasOpenOrder };
  const whileOpen = hasOpenOrder ? 'has_open_order' : null;

  if (table.kind === 'split_leaf') {
    const parent = table.splitParent ?? null;
    const siblings = parent ? tables.filter(({ splitParent }) => splitParent?.id === parent.id) : [];
    const busyPart = [table, ...siblings].find((part) => part.hasOpenOrder);
    return {
      layout: 'split_part',
      ...notPlainActions,
      undo: { ...tableAction(busyPart ? 'part_busy' : null, connection), busyPartName: busyPart?.name ?? null },
      parentName: parent?.name ?? null,
    };
  }
  if (table.kind === 'composite') {
    return {
      layout: 'joined',
      ...notPlainActions,
      undo: { ...tableAction(whileOpen, connection), busyPartName: null },
      parentName: null,
    };
  }
  // A kind of table that came after this version of the till is neither joined nor split.
  const block = table.kind === 'physical' ? whileOpen : 'not_plain';
  return {
    layout: 'plain',
    join: tableAction(block ?? (joinCandidates(table, tables).length === 0 ? 'no_partner' : null), connection),
    split: tableAction(block, connection),
    outOfService: tableAction(whileOpen, connection),
    undo: null,
    parentName: null,
    cancelOrder: hasOpenOrder,
  };
}

/** Whether the parts of a split table can become one again. */
export function planSplitUndo(parts: Parameters<typeof summarizeSplitGroup>[0], connection: Connection) {
  const { active, busyPartNames } = summarizeSplitGroup(parts);
  return { ...tableAction(active ? 'part_busy' : null, connection), busyPartNames };
}

export interface TableActionNote {
  /** Null when one reason blocks all three. */
  action: 'join' | 'split' | 'out_of_service' | null;
  block: TableActionBlock;
}

export function gridNotes({ join, split, outOfService }: TableActionPlan): TableActionNote[] {
  const blocks = [join.block, split.block, outOfService.block];
  const [shared] = blocks;
  if (shared && blocks.every((block) => block === shared)) return [{ action: null, block: shared }];
  return (['join', 'split', 'out_of_service'] as const).flatMap((action, place) => {
    const block = blocks[place];
    return block ? [{ action, block }] : [];
  });
}
