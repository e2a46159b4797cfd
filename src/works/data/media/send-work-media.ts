import { serverAnswered, type GraphqlCallOptions } from '../../../api/graphql-executor';
import { PosFieldUploadUrlDocument, type UploadForm } from '../../../api/operations/works/field-works';
import { AssetType } from '../../../api/schema-enums';
import { messageOf } from '../../../domain/message-of';
import type { DocumentFiles } from '../../../platform/documents/documents';
import { log } from '../../../platform/log';
import { flag, markDone, markRetry, markUnanswered } from '../../../sync/outbox/queue/command-moves';
import type { Sending } from '../../../sync/send/command-sender';
import type { SendOutcome } from '../../../sync/send/send-outcome';
import { withoutCommandId } from '../send/without-command-id';
import { readFieldMedia, saveMediaKey, type FieldMedia } from '../store/field-media';

export const WORK_MEDIA_MISSING_RULE = 'work_media_missing';
export const WORK_MEDIA_FILE_MISSING_RULE = 'work_media_file_missing';

/** What the upload of a file needs of the device. */
type UploadFiles = Pick<DocumentFiles, 'exists' | 'postForm'>;

interface UploadVariables {
  mediaId: string;
  businessId: string;
}

const MIN_UPLOAD_MS = 60_000;
/** The slowest line on which a photo still arrives: 128 kbit/s. */
const BYTES_PER_MS = 16;

/** Uploads one photo or signature whose command is marked as sending, and settles the command. */
export async function sendWorkMedia(
  { sender, db, command }: Sending,
  options: GraphqlCallOptions,
  files: UploadFiles,
): Promise<SendOutcome> {
  const { id } = command;
  const { mediaId, businessId } = JSON.parse(command.variables) as UploadVariables;

  const flagged = (text: string, reason: string, rule: string): SendOutcome => {
    log.error(text, { id });
    flag(db, id, reason, rule);
    return 'flagged';
  };
  const retried = (error: string): SendOutcome => {
    markRetry(db, id, error);
    return 'retried';
  };
  const unanswered = (error: string): SendOutcome => {
    markUnanswered(db, id, error);
    return 'unanswered';
  };

  const media = readFieldMedia(db, mediaId);
  if (media === null) {
    const reason = `${WORK_MEDIA_MISSING_RULE}: no local row for media ${mediaId}`;
    return flagged('sync: foto di un intervento senza la sua riga locale, segnalata', reason, WORK_MEDIA_MISSING_RULE);
  }
  if (media.key !== null) {
    markDone(db, id);
    return 'sent';
  }
  try {
    if (media.localUri === '' || !(await files.exists(media.localUri))) {
      const text = 'sync: il file di una foto non è più sul dispositivo, segnalato';
      return flagged(text, `${WORK_MEDIA_FILE_MISSING_RULE}: ${media.localUri}`, WORK_MEDIA_FILE_MISSING_RULE);
    }
  } catch (error) {
    return unanswered(messageOf(error));
  }

  let form: UploadForm;
  try {
    const { contentType, size } = media;
    const wanted = { businessId, contentType, size, type: uploadTypeOf(media) };
    form = (await sender.execute(PosFieldUploadUrlDocument, wanted, withoutCommandId(options))).getUploadUrl;
  } catch (error) {
    return isJudged(error) ? retried(messageOf(error)) : unanswered(messageOf(error));
  }

  let status: number;
  try {
    status = await files.postForm({
      url: form.url,
      fields: form.fields,
      file: { uri: media.localUri, name: uploadNameOf(media), contentType: media.contentType },
      timeoutMs: Math.max(MIN_UPLOAD_MS, media.size / BYTES_PER_MS),
    });
  } catch (error) {
    return unanswered(`S3 upload: ${messageOf(error)}`);
  }
  if (status >= 500 || status === 408 || status === 429) return unanswered(`S3 upload answered ${status}`);
  if (status < 200 || status > 299) return retried(`S3 upload answered ${status}`);

  db.transaction(() => {
    saveMediaKey(db, mediaId, form.key);
    markDone(db, id);
  });
  return 'sent';
}

/** A server that stumbled has judged nothing. */
function isJudged(error: unknown): boolean {
  if (!serverAnswered(error)) return false;
  const status = error.extensions?.status;
  return error.code !== 'INTERNAL_SERVER_ERROR' || (typeof status === 'number' && status < 500);
}

const uploadTypeOf = ({ assetType }: FieldMedia): AssetType =>
  assetType === AssetType.ChecklistSignature ? assetType : AssetType.ChecklistPhoto;

const uploadNameOf = ({ id, contentType }: FieldMedia): string =>
  `${id}.${['png', 'webp'].find((extension) => contentType.includes(extension)) ?? 'jpg'}`;
