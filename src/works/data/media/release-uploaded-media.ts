import { messageOf } from '../../../domain/message-of';
import type { DocumentFiles } from '../../../platform/documents/documents';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { forgetMediaFile, settledMedia } from '../store/field-media';
import { unseenPhotos } from './unseen-photos';

/** Deletes the uploaded files that nobody needs any more; answers how many. */
export async function releaseUploadedMedia(db: LocalDb, files: Pick<DocumentFiles, 'delete'>): Promise<number> {
  let released = 0;
  const awaited = new Set(unseenPhotos(db).map(({ mediaId }) => mediaId));
  for (const { id, localUri } of settledMedia(db).filter((media) => !awaited.has(media.id))) {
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
