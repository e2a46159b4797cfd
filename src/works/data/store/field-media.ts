import type { LocalDb } from '../../../store/local-db';
import { mediaLaneOf } from '../../../sync/outbox/lanes';
import { UNSETTLED } from '../../../sync/outbox/queue/command-state';
import { hasUnsettledCommands } from '../../../sync/outbox/queue/outbox-queries';

export type FieldMediaType = 'CHECKLIST_PHOTO' | 'CHECKLIST_SIGNATURE';

/** A photo or a signature taken on site. */
export interface FieldMedia {
  id: string;
  workId: string;
  /** Where the file is on this device; empty once it was let go. */
  localUri: string;
  contentType: string;
  size: number;
  assetType: string;
  /** What the cloud calls the file; null until it is uploaded. */
  key: string | null;
}

export function addFieldMedia(
  db: LocalDb,
  locationId: string,
  media: Omit<FieldMedia, 'key'>,
  createdAt: string,
): void {
  const { id, workId, localUri, contentType, size, assetType } = media;
  db.run(
    `INSERT INTO field_work_media (id, location_id, work_id, local_uri, content_type, size, asset_type, s3_key, created_at)
      VALUES (?, ?, ?, ?, ?, ?, ?, NULL, ?)`,
    [id, locationId, workId, localUri, contentType, size, assetType, createdAt],
  );
}

const SELECT = `SELECT id, work_id AS workId, local_uri AS localUri, content_type AS contentType, size,
  asset_type AS assetType, NULLIF(s3_key, '') AS key FROM field_work_media`;

export const readFieldMedia = (db: LocalDb, mediaId: string): FieldMedia | null =>
  db.all<FieldMedia>(`${SELECT} WHERE id = ?`, [mediaId])[0] ?? null;

/** What the cloud calls the photos of a work that were taken on this device. */
export const ownMediaKeys = (db: LocalDb, workId: string): string[] =>
  db
    .all<{ key: string }>(`SELECT s3_key AS key FROM field_work_media WHERE work_id = ? AND s3_key <> ''`, [workId])
    .map(({ key }) => key);

export function saveMediaKey(db: LocalDb, mediaId: string, key: string): void {
  db.run('UPDATE field_work_media SET s3_key = ? WHERE id = ?', [key, mediaId]);
}

export function forgetMediaFile(db: LocalDb, mediaId: string): void {
  db.run(`UPDATE field_work_media SET local_uri = '' WHERE id = ?`, [mediaId]);
}

/** The uploaded ones whose file is still here, though no command on its way needs it any more. */
export const settledMedia = (db: LocalDb): FieldMedia[] =>
  db
    .all<FieldMedia>(`${SELECT} WHERE s3_key <> '' AND local_uri <> ''`)
    .filter(({ id }) => !hasUnsettledCommands(db, mediaLaneOf(id)) && !isNamedByCommand(db, id));

/** Those that somebody has to send again or give up, while the answers that name them leave without. */
export const stuckMedia = (db: LocalDb): FieldMedia[] =>
  db.all<FieldMedia>(
    `${SELECT} WHERE id IN (SELECT variables ->> '$.mediaId' FROM outbox_command
      WHERE state = 'flagged' AND kind = 'uploadWorkMedia')`,
  );

const isNamedByCommand = (db: LocalDb, mediaId: string): boolean =>
  db.all(`SELECT 1 FROM outbox_command WHERE state IN ${UNSETTLED} AND instr(variables, ?) > 0 LIMIT 1`, [
    `"$media":${JSON.stringify(mediaId)}`,
  ]).length > 0;
