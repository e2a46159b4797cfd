import type { LocalDb } from '../../store/local-db';
import { queuedInLane } from '../outbox/queue/outbox-queries';
import type { ForwardedGesture } from './gesture';

/** What a handheld sent its mother till; a test names the variables that matter to it. */
export const forwarded = (variables: Record<string, unknown>): ForwardedGesture => ({
  commandId: 'handheld-command',
  occurredAt: '2026-03-01T19:30:00.000Z',
  actorUserId: 'giulia',
  forwardingTerminalId: 'handheld-2',
  variables,
});

/** The commands that the order's gestures have queued, as the cloud will get them. */
export const queuedGestures = (db: LocalDb, orderId: string) =>
  queuedInLane(db, orderId).map(({ kind, variables }) => ({ kind, ...(JSON.parse(variables) as object) }));

export const queuedKinds = (db: LocalDb, orderId: string) => queuedInLane(db, orderId).map(({ kind }) => kind);
