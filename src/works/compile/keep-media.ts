import { documentFiles } from '../../platform/documents';
import type { StoredFile } from '../../platform/documents/documents';
import { log } from '../../platform/log';
import type { WorkGestures } from '../data/gestures/work-gestures';

type Media = Pick<Parameters<WorkGestures['attachMedia']>[0], 'contentType' | 'assetType'>;

/** A picture that was still on its way when its window closed belongs to nothing: it must not stay behind. */
export function dropFile({ uri }: StoredFile): void {
  documentFiles.delete(uri).catch((error) => log.warn('interventi: foto scartata non cancellata', error));
}

/** Has a picture uploaded, together with what `name` says of it; one that can't be stored leaves no file behind. */
export function attachFile(
  gestures: WorkGestures,
  workId: string,
  file: StoredFile,
  media: Media,
  name: (mediaId: string) => void,
): void {
  const { uri, size } = file;
  try {
    gestures.together(() => name(gestures.attachMedia({ workId, localUri: uri, size, ...media })));
  } catch (error) {
    dropFile(file);
    throw error;
  }
}
