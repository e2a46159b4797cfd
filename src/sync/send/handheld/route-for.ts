import { isForwardableKind } from '../../../domain/commands/command-kinds';
import type { LinkState } from '../../link-state';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';
import type { QueuedCommand } from '../../outbox/queue/queued-command';

/** `adopt` is the order that the mother till has to take over before the command. */
export type RouteChoice = { via: 'server' } | { via: 'mother'; adopt: OrderSnapshot | null };

export interface RouteFacts {
  linkState: LinkState;
  motherKnows(orderId: string): boolean;
  /** The order as the cloud last told of it. */
  serverSnapshot(orderId: string): OrderSnapshot | null;
}

const SERVER: RouteChoice = { via: 'server' };

export function routeFor({ kind, orderId }: Pick<QueuedCommand, 'kind' | 'orderId'>, facts: RouteFacts): RouteChoice {
  if (facts.linkState !== 'mother' || !isForwardableKind(kind)) return SERVER;
  if (kind === 'createOrder') return { via: 'mother', adopt: null };
  if (orderId === null) return SERVER;
  if (facts.motherKnows(orderId)) return { via: 'mother', adopt: null };
  const adopt = facts.serverSnapshot(orderId);
  return adopt ? { via: 'mother', adopt } : SERVER;
}
