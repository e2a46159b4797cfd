import { isRecord, parseJson, type JsonObject } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { discardCommandsWith, reviseUnsent } from '../../outbox/queue/command-moves';
import { flaggedCommands, queuedInLane } from '../../outbox/queue/outbox-queries';
import { knownValues } from './known-values';

/** What makes a record takes no member that is empty. */
const MAKES_RECORD: ReadonlySet<string> = new Set([
  'createCustomer',
  'createLiteCustomer',
  'createContact',
  'createAddress',
]);
const WRITES_RECORD: ReadonlySet<string> = new Set([
  ...MAKES_RECORD,
  'updateCustomer',
  'promoteCustomer',
  'updateContact',
  'updateAddress',
]);

interface Written {
  id: string;
  kind: string;
  variables: string;
}

const inputOf = ({ variables }: Written): JsonObject => {
  const input = parseJson(variables);
  return isRecord(input) ? input : {};
};

/** Somebody who writes down with whom a light customer came corrects what came along with them. */
const PARTS = ['contact', 'address'] as const;

function corrected(command: Written, recordId: string, changes: object): JsonObject | null {
  if (!WRITES_RECORD.has(command.kind)) return null;
  const input = inputOf(command);
  const tidy = MAKES_RECORD.has(command.kind) ? knownValues<JsonObject> : (values: JsonObject) => values;
  if (input.id === recordId) return tidy({ ...input, ...changes });
  const part = PARTS.find((name) => isRecord(input[name]) && input[name].id === recordId);
  return part ? { ...input, [part]: tidy({ ...(input[part] as JsonObject), ...changes }) } : null;
}

/**
 * Whoever corrects a record in the form has corrected what the cloud refused about it: both go as one. False when nothing
 * was refused, and the correction has to go by itself.
 */
export function correctRefused(db: LocalDb, lane: string, recordId: string, changes: object): boolean {
  for (const refused of flaggedCommands(db).filter(({ orderId }) => orderId === lane)) {
    const input = corrected(refused, recordId, changes);
    if (input === null) continue;
    reviseUnsent(db, refused.id, input);
    return true;
  }
  return false;
}

/** The same for what was corrected before the cloud had its say. `refused` is flagged. */
export function takeUpLaterCorrections(db: LocalDb, lane: string, refused: Written): boolean {
  const recordId = String(inputOf(refused).id);
  const later = queuedInLane(db, lane).filter(({ kind, variables }) => {
    return kind.startsWith('update') && inputOf({ id: '', kind, variables }).id === recordId;
  });
  if (later.length === 0) return false;
  const changes = Object.assign({}, ...later.map(inputOf)) as JsonObject;
  const input = corrected(refused, recordId, changes);
  if (input === null) return false;
  discardCommandsWith(
    db,
    later.map(({ id }) => id),
    `in ${refused.id}`,
  );
  reviseUnsent(db, refused.id, input);
  return true;
}
