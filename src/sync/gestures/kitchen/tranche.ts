import { goesToKitchen, isLive } from '../../../domain/order-lines/order-item';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import type { ForwardedGesture } from '../gesture';

/** What one send takes to the kitchen. */
export interface TillTranche {
  itemIds: string[];
  /** The dishes and covers of `itemIds` and their modifiers. */
  rows: WorkOrderItem[];
}

export const tillTrancheOf = (lines: readonly WorkOrderItem[]): TillTranche =>
  trancheOf(lines.filter((line) => line.status === 'new' && goesToKitchen(line.type)));

/**
 * What a handheld sent of the tranche: dishes that it didn't know of wait for the next send. Covers always go, because
 * each device has a cover line of its own.
 */
export function forwardedTranche(tranche: TillTranche, forwarded?: ForwardedGesture): TillTranche {
  const sent = forwarded?.variables.itemIds;
  if (!Array.isArray(sent)) return tranche;
  return trancheOf(tranche.rows, (line) => line.type === 'cover' || sent.includes(line.id));
}

export const alreadyFiredTopLevelLines = (lines: readonly WorkOrderItem[]): WorkOrderItem[] =>
  lines.filter((line) => line.parentId === null && line.status !== 'new' && isLive(line) && goesToKitchen(line.type));

function trancheOf(rows: readonly WorkOrderItem[], isSent: (line: WorkOrderItem) => boolean = () => true): TillTranche {
  const itemIds = rows.filter((row) => row.parentId === null && isSent(row)).map((row) => row.id);
  const sent = new Set(itemIds);
  return { itemIds, rows: rows.filter((row) => sent.has(row.parentId ?? row.id)) };
}
