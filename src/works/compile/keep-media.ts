import { documentFiles } from '../../platform/documents';
import type { StoredFile } from '../../platform/documents/documents';
import { log } from '../../platform/log';
import type { WorkGestures } from '../data/gestures/work-gestures';

type Media = Pick<Parameters<WorkGestures['attachMedia']>[0], 'contentType' | 'assetType'>;

/** A picture that was still on its way when its window closed belongs to nothing: it must not stay behind. */
export function dropFile({ uri }: StoredFile): void {
  documentFiles.delete(uri).catch((error) => log.warn('interventi: foto scartata non cancellata', error));
}

export const attachFile = (gestures: WorkGestures, workId: string, { uri, size }: StoredFile, media: Media): string =>
  gestures.attachMedia({ workId, localUri: uri, size, ...media });
