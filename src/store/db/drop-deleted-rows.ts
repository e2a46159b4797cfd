import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../local-db';

/**
 * Deleted rows stay readable in the file until its free pages go. That needs room on the disk, and whoever deleted them has
 * done so without it.
 */
export function dropDeletedRows(db: LocalDb): void {
  try {
    db.exec('VACUUM');
    db.exec('PRAGMA wal_checkpoint(TRUNCATE)');
  } catch (error) {
    log.warn('archivio: pagine libere non eliminate', messageOf(error));
  }
}
