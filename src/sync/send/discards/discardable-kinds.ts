import { OFFICE_DISCARDABLE_COMMAND_KINDS } from '../../../domain/commands/command-kinds';

/** What can go without a person: no money, no closing and nothing that was printed hangs on it. */
export const AUTO_DISCARDABLE: ReadonlySet<string> = new Set(OFFICE_DISCARDABLE_COMMAND_KINDS);

/** What means nothing without its order. */
export const ORDER_LANE_KINDS: ReadonlySet<string> = new Set(
  [...OFFICE_DISCARDABLE_COMMAND_KINDS, 'cancelOrder'].filter((kind) => kind !== 'createOrder'),
);
