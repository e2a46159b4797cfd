import type { ItemPick } from '../../domain/payments/checkout/item-picks';
import type { CommandRecord } from './commands/command-record';

/** Longer than any checkout stays open. */
const REMEMBERED = 1000;

// The cloud names lines while guests are choosing what to pay for: the screen still holds the till's own ids.
const renames = new Map<string, string>();

export function rememberLineRename(from: string, to: string): void {
  renames.set(from, to);
  if (renames.size > REMEMBERED) renames.delete(renames.keys().next().value!);
}

/** The payment as it would be if the guests had chosen by the lines' present ids. */
export function followLineRenames(command: CommandRecord): CommandRecord {
  const items = command.kind === 'recordPayment' && (command.variables.items as ItemPick[] | undefined);
  if (!items) return command;
  const present = items.map((pick) => ({ ...pick, orderItemId: renames.get(pick.orderItemId) ?? pick.orderItemId }));
  return { ...command, variables: { ...command.variables, items: present } };
}
