import type { UserId } from '../../store/permissions/ids';
import type { ModifierTarget } from '../modifiers/modifier-target';

/** What the operator is being asked about the order in front. One question at a time, and none outlives its order. */
export type RegisterDialog =
  | { kind: 'course' | 'covers' | 'subtotal' | 'prebillDiscard' }
  /** Where to, with the account that approved the move. */
  | { kind: 'table'; signer: UserId | null }
  /** Guests of the counter are about to sit down: how many? */
  | { kind: 'seat'; table: { id: string; name: string }; signer: UserId | null }
  | { kind: 'modifiers'; target: ModifierTarget }
  /** A course on the register, by the key of its entry. */
  | { kind: 'courseActions'; entryKey: string };
