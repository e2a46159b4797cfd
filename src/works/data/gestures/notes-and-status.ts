import type { ExtensionReason } from '../../../domain/works/field-work';
import type { WorkStatus } from '../../../domain/works/work-status';
import { newId } from '../../../platform/random/new-id';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { withExtensionRequest, withNote, withStatus } from './copy/notes-and-status';
import type { RunGesture } from './gesture';

export const noteAndStatusGestures = (run: RunGesture) => ({
  /** Answers the id of the note. */
  addNote({ workId, body, inReport }: { workId: string; body: string; inReport: boolean }): string {
    const noteId = newId();
    run(({ at, patch, queue }) => {
      patch(workId, (work) => withNote(work, { id: noteId, body, inReport, createdAt: at }));
      queue(workLaneOf(workId), 'addWorkNote', { input: { id: workId, body, inReport, noteId } });
    });
    return noteId;
  },

  changeStatus({ workId, status }: { workId: string; status: WorkStatus }): void {
    run(({ at, patch, queue }) => {
      patch(workId, (work) => withStatus(work, status));
      queue(workLaneOf(workId), 'changeWorkStatus', { input: { id: workId, status, deviceAt: at } });
    });
  },

  /** Asks the office for more time to close the work; answers the id of the request. */
  requestExtension(given: { workId: string; reason: ExtensionReason; note?: string | null }): string {
    const { workId, reason, note = null } = given;
    const id = newId();
    run(({ at, patch, queue }) => {
      patch(workId, (work) => withExtensionRequest(work, { id, reason, note, requestedAt: at }));
      const input = { id, workId, reason, note: note ?? undefined };
      queue(workLaneOf(workId), 'requestWorkDeadlineExtension', { input });
    });
    return id;
  },
});
