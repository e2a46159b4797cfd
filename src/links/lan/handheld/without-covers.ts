import type { LocalDb } from '../../../store/local-db';
import { readItem } from '../../../store/orders/work-order-item';
import type { ForwardedCommand } from '../../../sync/send/handheld/forwarded-command';

/**
 * Each device counts the guests on a line of its own until the cloud has named one for all. They go with whatever is
 * sent, and named here the mother till would take them for a dish that she hasn't heard of. A line that is gone was the
 * covers of an order that went into hers.
 */
export function withoutCovers(db: LocalDb, command: ForwardedCommand): ForwardedCommand {
  const { itemIds } = command.variables;
  if (command.kind !== 'submitOrder' || !Array.isArray(itemIds)) return command;
  const dishes = itemIds.filter((id) => (readItem(db, id)?.type ?? 'cover') !== 'cover');
  return { ...command, variables: { ...command.variables, itemIds: dishes } };
}
