import type { GraphqlCallOptions } from '../../../api/graphql-executor';
import type { JsonObject } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import type { DocumentFiles } from '../../../platform/documents/documents';
import { log } from '../../../platform/log';
import { DiskError } from '../../../store/db/disk-error';
import {
  flag,
  markDone,
  markSending,
  markUnanswered,
  resumeParkedWork,
} from '../../../sync/outbox/queue/command-moves';
import type { LocalDb } from '../../../store/local-db';
import { workIdOfLane } from '../../../sync/outbox/lanes';
import type { Sending, WorkCommandSender } from '../../../sync/send/command-sender';
import { retried } from '../../../sync/send/refusals/refusal';
import type { SendOutcome } from '../../../sync/send/send-outcome';
import { withStatus } from '../gestures/copy/notes-and-status';
import { dropIfSuperseded } from '../gestures/superseded';
import { answerAfterAll, closeAfterAll } from './after-all';
import { releaseUploadedMedia } from '../media/release-uploaded-media';
import { resolveMediaPlaceholders, withoutLostPhotos, type ResolvedVariables } from '../media/resolve-placeholders';
import { sendWorkMedia, WORK_MEDIA_MISSING_RULE } from '../media/send-work-media';
import { patchFieldWork, readFieldWork } from '../store/field-works';
import { judgeRefusal, settleMending } from './judge-refusal';
import type { Mending, WorkSending } from './refused';
import { tell } from './telling/tell';
import { tellCorrectedHours, tellHours } from './telling/tell-hours';
import { tellQuantity } from './telling/tell-quantity';
import { WORK_TRANSPORTS, type WorkCommandKind } from './work-transports';
import { bringBackPhotos, withOthersPhotos } from './with-others-photos';

/** Sends what technicians did; photos and signatures come from the device's files. */
export const workCommandSender =
  (files: DocumentFiles): WorkCommandSender =>
  async (sender, db, command, options) => {
    const sending = { sender, db, command };
    try {
      const outcome = await send(sending, options, files);
      // What "Fatto" waits for may have arrived before this.
      if (outcome === 'flagged' && command.kind !== 'changeWorkStatus') closeAfterAll(db, command.orderId);
      return outcome;
    } catch (error) {
      const text = 'sync: comando di un intervento non riuscito, si ritenta';
      if (error instanceof DiskError) {
        // However long the disk stays full, it is no refusal.
        log.warn(text, { id: command.id, kind: command.kind, message: error.message });
        markUnanswered(db, command.id, error.message);
        return 'unanswered';
      }
      // An error that left from here would end every pass at this command: no order would leave any more.
      return retried({ ...sending, error: error as Error }, text);
    }
  };

async function send(sending: Sending, options: GraphqlCallOptions, files: DocumentFiles): Promise<SendOutcome> {
  const { db, command } = sending;
  const { id, orderId, attempts } = command;
  const kind = command.kind as WorkCommandKind;
  const transport = WORK_TRANSPORTS[kind];

  const settled = (): void => {
    releaseUploadedMedia(db, files).catch((error: unknown) =>
      log.warn('sync: foto caricate non liberate, si riprova', messageOf(error)),
    );
  };

  if (transport === 'upload') {
    markSending(db, id);
    const outcome = await sendWorkMedia(sending, options, files);
    if (outcome === 'sent') answerAfterAll(db, command);
    if (outcome === 'sent' || outcome === 'flagged') settled();
    return outcome;
  }

  let resolved: ResolvedVariables;
  try {
    resolved = resolveMediaPlaceholders(db, command.variables);
    if (resolved.missing.length > 0) resolved = resolveMediaPlaceholders(db, withoutLostPhotos(resolved.variables));
  } catch (error) {
    if (error instanceof DiskError) throw error;
    flag(db, id, `unsendable: ${messageOf(error)}`, 'command_variables_unreadable');
    return 'flagged';
  }
  if (resolved.missing.length > 0) {
    log.error('sync: risposta con una foto mai caricata, segnalata', { kind, id });
    db.transaction(() => {
      flag(db, id, `${WORK_MEDIA_MISSING_RULE}: ${resolved.missing.join(', ')}`, WORK_MEDIA_MISSING_RULE);
      dropIfSuperseded(db, command);
    });
    return 'flagged';
  }

  const variables = JSON.parse(resolved.variables) as JsonObject;
  const isClosing = kind === 'changeWorkStatus' && isDone(variables);
  const settle = (): SendOutcome => {
    db.transaction(() => {
      markDone(db, id);
      if (!isClosing) return void closeAfterAll(db, orderId);
      showDone(db, workIdOfLane(orderId)!);
      // It may have been the one that kept the technician from all others.
      resumeParkedWork(db);
    });
    settled();
    return 'sent';
  };

  markSending(db, id);
  log.info('sync: comando in partenza', { kind, id, orderId, attempts });
  const work = { ...sending, options, variables, settle };
  let mending: Mending;
  try {
    mending = await (TELL[kind] ?? tell)(work);
  } catch (error) {
    const outcome = await judgeRefusal(work, error);
    // Sent again, a "Fatto" would close a work that was taken up while it was on its way.
    if (isClosing && (outcome === 'unanswered' || outcome === 'retried')) dropIfSuperseded(db, command);
    return outcome;
  }
  const outcome = settleMending(work, mending);
  if (outcome === 'sent') log.info('sync: comando accettato dal server', { kind, id });
  return outcome;
}

const tellAnswer = async (work: WorkSending) =>
  tell({ ...work, variables: await withOthersPhotos(work, work.variables, work.options) });

/** What takes more than one word to the cloud. */
const TELL: Partial<Record<WorkCommandKind, (work: WorkSending) => Promise<Mending>>> = {
  async changeWorkStatus(work) {
    if (isDone(work.variables)) await bringBackPhotos(work, work.variables, work.options);
    return tell(work);
  },
  answerWorkChecklist: tellAnswer,
  answerWorkAssetChecklist: tellAnswer,
  addWorkSegment: tellHours,
  updateWorkSegment: tellCorrectedHours,
  deleteWorkSegment: tellCorrectedHours,
  addWorkProduct: tellQuantity,
};

const isDone = ({ input }: JsonObject) => (input as JsonObject).status === 'done';

/** A "Fatto" that was refused for a while has shown the work as it stood. */
function showDone(db: LocalDb, workId: string): void {
  if (readFieldWork(db, workId)) patchFieldWork(db, workId, (work) => withStatus(work, 'done'));
}
