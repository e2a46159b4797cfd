import { useState } from 'react';
import type { GivenAnswer } from '../../../api/operations/works/work-changes';
import type { WorkStatus } from '../../../domain/works/work-status';
import { isAlreadyInvoiced } from '../../../sync/refusals/work-error-text';
import type { WorkMutations } from '../../data/online/work-mutations';
import { requestFieldWorksPull } from '../../data/pull/field-works-loop';
import { useWriter } from '../../planning/form/use-writer';
import type { WorkPatch } from './section-kit/section-edit';

interface WrittenWork {
  mutations: WorkMutations;
  workId: string;
  isOnDevice: boolean;
  /** Reads the work again; never fails. */
  reload: () => Promise<void>;
}

/** What the page of a work changes in the cloud, one change at a time. */
export function useOfficeWrites({ mutations, workId, isOnDevice, reload }: WrittenWork) {
  const { busy, error, run, clear } = useWriter();
  const [notice, setNotice] = useState<string | null>(null);
  const [isQueued, setQueued] = useState(false);
  const [isLocked, setLocked] = useState(false);
  if (!isLocked && isAlreadyInvoiced(error)) setLocked(true);

  function reread(): Promise<void> {
    // What the technician's phone asks for must not wait for its next look at the cloud.
    if (isOnDevice) requestFieldWorksPull();
    return reload();
  }

  /** A dialog has changed the work by itself: what went wrong before it would read as if that had failed. */
  function changedByDialog(told: string | null): void {
    clear();
    setNotice(told);
    void reread();
  }

  /** Busy until the work was read again: a second tap would write a note twice. */
  async function send(change: () => Promise<unknown>, done: string | null = null): Promise<boolean> {
    const { ok } = await run(async () => {
      setNotice(null);
      await change();
      setNotice(done);
      await reread();
    });
    return ok;
  }

  /** Several changes, of which the first may have been taken although a later one failed. */
  async function sendAll(...changes: (() => Promise<unknown>)[]): Promise<void> {
    await run(async () => {
      setNotice(null);
      try {
        for (const change of changes) await change();
      } finally {
        await reread();
      }
    });
  }

  const toStatus = (status: WorkStatus) => () => mutations.changeWorkStatus({ id: workId, status });
  const answer = (answers: readonly GivenAnswer[]) => () => mutations.answerChecklist(workId, answers);

  return {
    busy,
    error,
    notice,
    setNotice,
    isQueued,
    isLocked,
    changedByDialog,
    save: ({ staff, ...patch }: WorkPatch) =>
      send(() => (staff ? mutations.changeStaff(workId, staff) : mutations.updateWork({ ...patch, id: workId }))),
    changeStatus: (status: WorkStatus) => send(toStatus(status)),
    cancel: () => send(() => mutations.cancelWork(workId)),
    split: (lineId: string) => send(() => mutations.splitWorkProductAtHourBank(lineId)),
    addNote: async (text: string) => text !== '' && (await send(() => mutations.addWorkNote(workId, text))),
    saveAnswers: (answers: readonly GivenAnswer[]) => send(answer(answers), 'Risposte salvate.'),
    sendReport: () =>
      send(async () => {
        await mutations.sendReport(workId);
        setQueued(true);
      }),
    closeWithAnswers: (answers: readonly GivenAnswer[]) =>
      sendAll(...(answers.length > 0 ? [answer(answers)] : []), toStatus('done')),
    skip: (reason: string) =>
      sendAll(
        () => mutations.addWorkNote(workId, reason),
        () => mutations.cancelWork(workId),
      ),
  };
}

export type OfficeWrites = ReturnType<typeof useOfficeWrites>;
