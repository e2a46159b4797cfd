import type { ItemPick } from '../../domain/payments/checkout/item-picks';
import { onePerApp } from '../../platform/app-memory';
import type { CommandRecord } from '../outbox/commands/command-record';

/** Longer than any checkout stays open. */
const REMEMBERED = 1000;

// The cloud names lines while guests choose what to pay for and a waiter types a price: the screen still holds the till's
// own ids.
const renamesHere = onePerApp(() => new Map<string, string>());

export interface LineRename {
  from: string;
  to: string;
}

/** Called when the renames stand in the database. */
export function rememberLineRenames(made: readonly LineRename[]): void {
  const renames = renamesHere();
  for (const { from, to } of made) renames.set(from, to);
  for (const oldest of renames.keys()) {
    if (renames.size <= REMEMBERED) break;
    renames.delete(oldest);
  }
}

export const currentLineId = (id: string): string => renamesHere().get(id) ?? id;

export const currentPicks = (picks: readonly ItemPick[]): ItemPick[] =>
  picks.map((pick) => ({ ...pick, orderItemId: currentLineId(pick.orderItemId) }));

/** The command as it would be if whoever gave it had known the lines' present ids. */
export function followLineRenames(command: CommandRecord): CommandRecord {
  const { kind, variables } = command;
  const { id, items } = variables as { id?: string; items?: ItemPick[] };
  if (kind === 'recordPayment' && items) {
    return { ...command, variables: { ...variables, items: currentPicks(items) } };
  }
  const lineId = id !== undefined && renamesHere().get(id);
  return lineId ? { ...command, variables: { ...variables, id: lineId } } : command;
}
