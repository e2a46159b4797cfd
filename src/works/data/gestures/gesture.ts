import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { FieldWork } from '../../../domain/works/field-work';
import type { LocalDb } from '../../../store/local-db';
import { commandRecord, type CommandRecord } from '../../../sync/outbox/commands/command-record';
import { enqueue } from '../../../sync/outbox/queue/enqueue';
import { dropSuperseded } from './superseded';
import { patchFieldWork } from '../store/field-works';

/** Where a technician works. */
export interface RunnerSetting {
  db: LocalDb;
  locationId: string;
  now(): Date;
  /** Called once a gesture is stored, so that what it queued leaves at once. */
  onStored?(): void;
  /** Whose gestures these are; null leaves it to the outbox. */
  signerUserId?(): string | null;
}

/** Where and for whom. */
export interface GestureSetting extends RunnerSetting {
  businessId: string;
}

/** One gesture on its way into the database: its change of the local copy, and what it tells the cloud. */
export interface Gesture {
  /** The instant of all that it does. */
  at: string;
  patch(workId: string, change: (work: FieldWork) => FieldWork): void;
  /** Answers the id of the command. */
  queue(lane: string, kind: CommandKind, variables: CommandRecord['variables'], waitsForLane?: string | null): string;
}

export type RunGesture = <Result>(body: (gesture: Gesture) => Result) => Result;

/** Stores the whole gesture or nothing of it. */
export const gestureRunner =
  ({ db, locationId, now, onStored, signerUserId }: RunnerSetting): RunGesture =>
  (body) => {
    const at = now().toISOString();
    const signer = signerUserId?.() ?? undefined;
    const result = db.transaction(() =>
      body({
        at,
        patch: (id, change) => patchFieldWork(db, id, change),
        queue(lane, kind, variables, waitsForLane = null) {
          const record = commandRecord(kind, lane, at, { locationId, ...variables });
          enqueue(db, { ...record, waitsForLane, signerUserId: signer });
          dropSuperseded(db, record);
          return record.id;
        },
      }),
    );
    onStored?.();
    return result;
  };
