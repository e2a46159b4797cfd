import { isRecord, type JsonObject } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { discardCommandsWith, reviseUnsent } from '../../outbox/queue/command-moves';
import { flaggedCommands, queuedInLane } from '../../outbox/queue/outbox-queries';
import { inputOf } from '../../outbox/queue/queued-command';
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

/** Somebody who writes down with whom a light customer came corrects what came along with them. */
const PARTS = ['contact', 'address'] as const;

/** The record itself, or the part of the input that is about it. */
function placeOf(command: Written, recordId: string): 'input' | (typeof PARTS)[number] | null {
  if (!WRITES_RECORD.has(command.kind)) return null;
  const input = inputOf(command);
  if (input.id === recordId) return 'input';
  return PARTS.find((name) => isRecord(input[name]) && input[name].id === recordId) ?? null;
}

/** What was typed about the record after the refused command, and can't leave before it. */
const laterCorrections = (db: LocalDb, lane: string, recordId: string, refused: Written): Written[] =>
  [...queuedInLane(db, lane), ...flaggedCommands(db).filter(({ orderId }) => orderId === lane)].filter(
    (command) => command.id !== refused.id && command.kind.startsWith('update') && inputOf(command).id === recordId,
  );

/** What a command says beside the record's own fields. Not every kind takes all of it. */
const AROUND_FIELDS: ReadonlySet<string> = new Set(['id', 'locationId', 'editedAt']);

/** Sends all that was said of the record as one. Where the form shows another value, that one counts. */
function sendAsOne(
  db: LocalDb,
  refused: Written,
  recordId: string,
  later: readonly Written[],
  changes: object = {},
  form: object = changes,
): void {
  const input = inputOf(refused);
  const place = placeOf(refused, recordId);
  const before = place === 'input' ? input : (input[place!] as JsonObject);
  const said: JsonObject = Object.assign({}, before, ...later.map(inputOf), changes);
  const shown = form as JsonObject;
  const whole = Object.fromEntries(
    Object.entries(said)
      .filter(([name]) => name in before || !AROUND_FIELDS.has(name))
      .map(([name, value]) => [name, name in shown ? shown[name] : value]),
  );
  const record = MAKES_RECORD.has(refused.kind) ? knownValues<JsonObject>(whole) : whole;
  discardCommandsWith(
    db,
    later.map(({ id }) => id),
    `in ${refused.id}`,
  );
  reviseUnsent(db, refused.id, place === 'input' ? record : { ...input, [place!]: record });
}

/**
 * Whoever corrects a record in the form has corrected what the cloud refused about it: both go as one. False when nothing
 * was refused, and the correction has to go by itself.
 */
export function correctRefused(db: LocalDb, lane: string, recordId: string, changes: object, form?: object): boolean {
  const refused = flaggedCommands(db).find(
    (command) => command.orderId === lane && placeOf(command, recordId) !== null,
  );
  if (!refused) return false;
  sendAsOne(db, refused, recordId, laterCorrections(db, lane, recordId, refused), changes, form);
  return true;
}

/** The same for what was corrected before the cloud had its say. `refused` is flagged. */
export function takeUpLaterCorrections(db: LocalDb, lane: string, refused: Written): boolean {
  const recordId = String(inputOf(refused).id);
  const later = laterCorrections(db, lane, recordId, refused);
  if (later.length === 0 || placeOf(refused, recordId) === null) return false;
  sendAsOne(db, refused, recordId, later);
  return true;
}
