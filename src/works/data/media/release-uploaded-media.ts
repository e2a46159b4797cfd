import { messageOf } from '../../../domain/message-of';
import type { DocumentFiles } from '../../../platform/documents/documents';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { forgetMediaFile, mediaToRelease } from '../store/field-media';

/** Deletes the uploaded files that no unsent command needs; answers how many. */
export async function releaseUploadedMedia(db: LocalDb, files: Pick<DocumentFiles, 'delete'>): Promise<number> {
  let released = 0;
  for (const { id, localUri } of mediaToRelease(db)) {
    try {
      await files.delete(localUri);
      forgetMediaFile(db, id);
      released += 1;
    } catch (error) {
      log.warn('sync: file di una foto non cancellato, si riprova', { id, message: messageOf(error) });
    }
  }
  return released;
}
