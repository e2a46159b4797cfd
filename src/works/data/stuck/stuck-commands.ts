import { parseJson } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { isFieldLane } from '../../../sync/outbox/lanes';

/** A command of field work that doesn't leave by itself any more, or not yet. */
export interface StuckCommand {
  id: string;
  kind: string;
  lane: string;
  state: 'flagged' | 'parked';
  rule: string | null;
  lastError: string | null;
  /** Whose gesture it was; null when nobody knows. */
  signerUserId: string | null;
  /** Undefined when they can't be read. */
  variables: unknown;
}

/** In the order of the queue. */
export const stuckWorkCommands = (db: LocalDb): StuckCommand[] =>
  db
    .all<StuckCommand & { variables: string }>(
      `SELECT id, kind, order_id AS lane, state, rule, last_error AS lastError, signer_user_id AS signerUserId, variables
        FROM outbox_command WHERE state IN ('flagged', 'parked') ORDER BY seq`,
    )
    .filter((command) => isFieldLane(command.lane))
    .map((command) => ({ ...command, variables: parseJson(command.variables) }));
