import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../local-db';
import { SCHEMA_STEPS } from './schema/steps';

export const SCHEMA_VERSION = SCHEMA_STEPS.length;

/** How many schema steps the file has been through; a file nobody has touched is at 0. */
export function readUserVersion(db: LocalDb): number {
  const row = db.all('PRAGMA user_version')[0];
  if (!row) {
    throw new Error(
      'PRAGMA user_version returned no row: this adapter cannot say which version the database is at, ' +
        'and migrating from an unknown version would replay every step',
    );
  }
  // Not every binding names a pragma's column.
  const version = row.user_version ?? Object.values(row)[0];
  if (!Number.isSafeInteger(version) || (version as number) < 0) {
    throw new Error(`PRAGMA user_version is not a version: ${JSON.stringify(row)}`);
  }
  return version as number;
}

/** All missing steps and the new version land in one commit, so that a till cut off half-way starts from where it was. */
export function migrate(db: LocalDb): void {
  const version = readUserVersion(db);
  if (version >= SCHEMA_VERSION) return;
  db.transaction(() => {
    SCHEMA_STEPS.slice(version).forEach((step, index) => {
      try {
        step(db);
      } catch (cause) {
        const number = version + index + 1;
        log.error('database: schema non aggiornato', { from: version, to: SCHEMA_VERSION, step: number }, cause);
        throw new Error(`Schema step ${number} failed: ${messageOf(cause)}`, { cause });
      }
    });
    db.exec(`PRAGMA user_version = ${SCHEMA_VERSION}`);
  });
}
