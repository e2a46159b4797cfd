import { serverAnswered, type GraphqlCallOptions } from '../../../api/graphql-executor';
import {
  PosFieldAnswerWorkAssetChecklistDocument,
  PosFieldAnswerWorkChecklistDocument,
  PosFieldWorkPhotosDocument,
} from '../../../api/operations/works/field-works';
import type { JsonObject } from '../../../domain/json';
import { log } from '../../../platform/log';
import type { CommandSender, Sending } from '../../../sync/send/command-sender';
import { photosOn } from '../media/photos-on-work';
import { unseenPhotos } from '../media/unseen-photos';
import { ownMediaKeys } from '../store/field-media';
import { withoutCommandId } from './without-command-id';

interface Answers extends JsonObject {
  workId: string;
  assetId?: string;
  answers: readonly { fieldId: string; value: unknown }[];
}

async function photosInCloud(sender: CommandSender, locationId: unknown, id: string, options: GraphqlCallOptions) {
  const asked = { locationId: locationId as string, id };
  const { work } = await sender.execute(PosFieldWorkPhotosDocument, asked, withoutCommandId(options));
  return photosOn(work ?? { checklists: [], assetChecklists: [] });
}

/**
 * A colleague may have added photos since this phone last read them. The cloud keeps a list as it was sent, so theirs have
 * to be in it. Of an asset somebody's own photo takes the place of the one that they took before.
 */
export async function withOthersPhotos(
  { sender, db }: Sending,
  variables: JsonObject,
  options: GraphqlCallOptions,
): Promise<JsonObject> {
  const input = variables.input as Answers;
  const { workId, assetId = null, answers } = input;
  if (!answers.some(({ value }) => Array.isArray(value))) return variables;
  const photos = await photosInCloud(sender, variables.locationId, workId, options);
  const replaced = assetId === null ? [] : ownMediaKeys(db, workId);
  const merged = answers.map((given) => {
    const theirs = photos({ assetId, fieldId: given.fieldId })?.filter((key) => !replaced.includes(key as string));
    if (!theirs || !Array.isArray(given.value)) return given;
    return { ...given, value: [...new Set([...theirs, ...given.value])] };
  });
  return { ...variables, input: { ...input, answers: merged } };
}

/**
 * A work that is done takes no answers any more: before it is closed, the photos over which a colleague has written
 * meanwhile go back to where they were.
 */
export async function bringBackPhotos(
  { sender, db }: Sending,
  { locationId, input }: JsonObject,
  options: GraphqlCallOptions,
): Promise<void> {
  const { id: workId } = input as { id: string };
  const mine = unseenPhotos(db).filter((photo) => photo.workId === workId);
  if (mine.length === 0) return;
  const photos = await photosInCloud(sender, locationId, workId, options);
  for (const photo of mine) {
    const { assetId, workProductId, fieldId, key } = photo;
    const theirs = photos(photo);
    if (!theirs || theirs.includes(key)) continue;
    // Two of them may be missing from the same list.
    const value = [
      ...theirs,
      ...mine.filter((own) => own.assetId === assetId && own.fieldId === fieldId).map((own) => own.key),
    ];
    const answers = [{ fieldId, value: [...new Set(value)] }];
    const given = { locationId, input: { workId, ...(assetId && { assetId, workProductId }), answers } };
    const document = assetId === null ? PosFieldAnswerWorkChecklistDocument : PosFieldAnswerWorkAssetChecklistDocument;
    try {
      await sender.execute(document, given, withoutCommandId(options));
    } catch (error) {
      if (!serverAnswered(error)) throw error;
      log.warn('interventi: foto non rimessa al suo posto prima di chiudere', error.message);
    }
  }
}
