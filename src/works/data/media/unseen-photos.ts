import { parseJson } from '../../../domain/json';
import type { AnswerValue, FieldWork } from '../../../domain/works/field-work';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { answerGestures } from '../gestures/answers';
import { withAssetChecklistAnswers, withChecklistAnswers } from '../gestures/copy/checklists';
import { gestureRunner, type RunnerSetting } from '../gestures/gesture';
import { settledMedia, stuckMedia, type FieldMedia } from '../store/field-media';
import { readFieldWorkCopy, type FieldWorkCopy } from '../store/field-works';
import { photosOn, type PhotoQuestion } from './photos-on-work';
import { isMediaPlaceholder, mediaPlaceholder } from './placeholder';

// The cloud keeps a list of photos as it was sent last. Of two technicians who send theirs at the same moment, one may
// have read the list before the other's photo was on it: each phone stands by its photos until it has seen them there.

/** By then, whoever had read the list before a photo was taken up has sent theirs, or given up. */
const RACE_MS = 60_000;

interface UnseenPhoto extends PhotoQuestion {
  mediaId: string;
  workId: string;
  workProductId: string | null;
  /** What the cloud calls it; its id here while its upload is stuck. */
  key: string;
  signerUserId: string | null;
  /** The work was read long after the photo was taken up, and doesn't show it. */
  isLost: boolean;
}

/** Photos that the cloud has taken up, and that the copy here has not shown since. */
export const unseenPhotos = (db: LocalDb): UnseenPhoto[] =>
  settledMedia(db)
    .map((media) => unseen(db, media, readFieldWorkCopy(db, media.workId)))
    .filter((photo) => photo !== null);

interface SettledAnswers {
  variables: string;
  state: 'done' | 'discarded';
  settledAt: string;
  signerUserId: string | null;
}

interface Said {
  input: {
    assetId?: string;
    workProductId?: string;
    answers: readonly { fieldId: string; value: AnswerValue | null }[];
  };
}

function unseen(db: LocalDb, media: FieldMedia, copy: FieldWorkCopy | null): UnseenPhoto | null {
  const { id: mediaId, workId } = media;
  const key = media.key ?? mediaId;
  const settled = db.all<SettledAnswers>(
    `SELECT variables, state, updated_at AS settledAt, signer_user_id AS signerUserId FROM outbox_command
      WHERE order_id = ? AND state IN ('done', 'discarded') AND kind IN ('answerWorkChecklist', 'answerWorkAssetChecklist')
        AND json_valid(variables) ORDER BY seq DESC`,
    [workLaneOf(workId)],
  );
  const names = (value: unknown) => value === key || (isMediaPlaceholder(value) && value.$media === mediaId);
  const said = settled.map((command) => ({ ...command, ...(parseJson(command.variables) as Said) }));
  const isNamed = ({ value }: Said['input']['answers'][number]) => Array.isArray(value) && value.some(names);
  const last = said.find(({ input }) => input.answers.some(isNamed));
  // Whoever has given the photo up isn't asked about it again.
  if (!copy || !last || last.state === 'discarded') return null;
  const { assetId = null, workProductId: saidOf = null, answers } = last.input;
  const { fieldId } = answers.find(isNamed)!;
  const isAnswer = ({ state, input }: (typeof said)[number]) =>
    state === 'done' && input.assetId === assetId && input.answers.some((a) => a.fieldId === fieldId);
  // Of an asset the photo that was taken last counts. To those of the whole work each is added.
  if (assetId !== null && said.find(isAnswer) !== last) return null;
  // Whoever corrects a quantity takes the service away for a moment, and its questions with it.
  const photos = photosOn(copy.work)({ assetId, fieldId });
  // The office may have put another line in the place of the one that the asset belonged to.
  const ofAsset = copy.work.assetChecklists.filter((entry) => entry.assetId === assetId);
  const standing = ofAsset.find((entry) => entry.workProductId === saidOf) ?? ofAsset[0];
  const workProductId = standing ? standing.workProductId : saidOf;
  const isReadSince = photos !== null && Date.parse(copy.askedAt) >= Date.parse(last.settledAt) + RACE_MS;
  if (isReadSince && photos.includes(key)) return null;
  const { signerUserId } = last;
  // Where the phone still shows it as its own, the copy isn't the cloud's word.
  const isLost = media.key !== null && isReadSince && !photos.some(names);
  return { mediaId, workId, assetId, workProductId, fieldId, key, signerUserId, isLost };
}

/**
 * The cloud's works with the photos that were taken up too shortly before to be lost, or whose upload is stuck: whoever sees
 * theirs disappear takes it again.
 */
export function withUnseenPhotos(db: LocalDb, works: readonly FieldWork[], askedAt: string): FieldWork[] {
  const kept = [...settledMedia(db), ...stuckMedia(db)];
  return works.map((work) =>
    kept
      .filter(({ workId }) => workId === work.id)
      .reduce((shown, media) => {
        const photo = unseen(db, media, { work: shown, askedAt });
        const photos = photo && photosOn(shown)(photo);
        if (!photos || photo.isLost || photos.includes(photo.key)) return shown;
        const { assetId, workProductId, fieldId, mediaId } = photo;
        const answers = [{ fieldId, value: [...photos, mediaPlaceholder(mediaId)] }];
        return assetId === null
          ? withChecklistAnswers(shown, answers)
          : withAssetChecklistAnswers(shown, { assetId, workProductId, answers });
      }, work),
  );
}

/** Answers once more with the photos over which a colleague has written. */
export function sendLostPhotosAgain(setting: RunnerSetting): void {
  const { db } = setting;
  for (const photo of unseenPhotos(db).filter(({ isLost }) => isLost)) {
    const { mediaId, workId, assetId, workProductId, fieldId, signerUserId } = photo;
    const gestures = answerGestures(gestureRunner({ ...setting, signerUserId: () => signerUserId }));
    const theirs = photosOn(readFieldWorkCopy(db, workId)!.work)(photo) ?? [];
    const answers = [{ fieldId, value: [...theirs, mediaPlaceholder(mediaId)] }];
    if (assetId === null) gestures.answerChecklist({ workId, answers });
    else gestures.answerAssetChecklist({ workId, assetId, workProductId, answers });
  }
}
