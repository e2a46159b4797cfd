import type { CommandKind } from '../../../domain/commands/command-kinds';
import { newId } from '../../../platform/random/new-id';

/** One thing that the till owes the cloud, as a gesture leaves it in the outbox. */
export interface CommandRecord {
  /** Goes with every attempt: by it the cloud applies a command once, however often it arrives. */
  id: string;
  kind: CommandKind;
  /** The lane, whose commands leave one at a time and in order: an order for most, but not for all. */
  orderId: string | null;
  occurredAt: string;
  /** The mutation's `input`; members that are undefined don't leave the till. */
  variables: Readonly<Record<string, unknown>>;
  /** A lane that has to be settled before this command may leave. */
  waitsForLane?: string | null;
  /** On whose behalf a mother till sends what a handheld did, and from which handheld. */
  actorUserId?: string | null;
  forwardingTerminalId?: string;
  /** The account that approved the gesture; when absent, the one that `withSigner` names. */
  signerUserId?: string | null;
  signerToken?: string | null;
}

export function commandRecord(
  kind: CommandKind,
  lane: string,
  occurredAt: string,
  variables: CommandRecord['variables'],
): CommandRecord {
  return { id: newId(), kind, orderId: lane, occurredAt, variables };
}
