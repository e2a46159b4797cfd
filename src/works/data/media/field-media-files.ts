import { documentFiles } from '../../../platform/documents';
import type { DocumentFiles, StoredFile } from '../../../platform/documents/documents';
import { newId } from '../../../platform/random/new-id';
import { log } from '../../../platform/log';

/** Forgotten with the device, by this name. */
export const FIELD_MEDIA_FOLDER = 'field-media';

type Extension = 'jpg' | 'png';

/** Takes over a picture that the camera has just taken; null when the device can't keep it. */
export const keepFieldMediaFile = (source: string, extension: Extension): Promise<StoredFile | null> =>
  kept((name) => documentFiles.moveInto(FIELD_MEDIA_FOLDER, name, source), extension);

/** The same for a picture that was drawn: base64, also with the head of a data URL. */
export const writeFieldMediaBase64 = (base64: string, extension: Extension = 'png'): Promise<StoredFile | null> =>
  kept((name) => documentFiles.writeBase64(FIELD_MEDIA_FOLDER, name, base64.slice(base64.indexOf(',') + 1)), extension);

async function kept(
  store: (name: string) => ReturnType<DocumentFiles['moveInto']>,
  extension: Extension,
): Promise<StoredFile | null> {
  try {
    return await store(`${newId()}.${extension}`);
  } catch (error) {
    log.warn('interventi: foto non salvata sul dispositivo', error);
    return null;
  }
}
