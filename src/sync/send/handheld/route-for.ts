import { isForwardableKind } from '../../../domain/commands/command-kinds';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';
import type { QueuedCommand } from '../../outbox/queue/queued-command';

/** `adopt` is the order that the mother till has to take over before the command. */
export type RouteChoice = { via: 'server' } | { via: 'mother'; adopt: OrderSnapshot | null };

export interface RouteFacts {
  isLinked: boolean;
  motherKnows(orderId: string): boolean;
  /** The order as the cloud last told of it. */
  serverSnapshot(orderId: string): OrderSnapshot | null;
}

const SERVER: RouteChoice = { via: 'server' };

export function routeFor({ kind, orderId }: Pick<QueuedCommand, 'kind' | 'orderId'>, facts: RouteFacts): RouteChoice {
  if (!facts.isLinked || !isForwardableKind(kind)) return SERVER;
  if (kind === 'createOrder') return { via: 'mother', adopt: null };
  if (orderId === null) return SERVER;
  // The cloud may have renamed the order: then she alone still knows it by the name that it has here.
  return { via: 'mother', adopt: facts.motherKnows(orderId) ? null : facts.serverSnapshot(orderId) };
}
