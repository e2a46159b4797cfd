import { useState } from 'react';
import { serverAnswered } from '../../../api/graphql-executor';
import type { GivenAnswer } from '../../../api/operations/works/work-changes';
import type { RemoteWork } from '../../../api/operations/works/works';
import { messageOf } from '../../../domain/message-of';
import type { WorkStatus } from '../../../domain/works/work-status';
import { log } from '../../../platform/log';
import { isAlreadyInvoiced } from '../../../sync/refusals/work-error-text';
import type { WorkMutations } from '../../data/online/work-mutations';
import { requestFieldWorksPull } from '../../data/pull/field-works-loop';
import { useWriter } from '../../planning/form/use-writer';
import { billedText } from './sections/history/history-texts';
import { presentationOf } from '../../status/status-presentation';
import type { WorkPatch } from './section-kit/section-edit';

const steppedText = ({ status }: RemoteWork): string =>
  `Intanto qualcun altro l’ha portato su «${presentationOf(status).label}»: guarda com’è adesso.`;

interface WrittenWork {
  mutations: WorkMutations;
  /** As the page shows it. */
  work: RemoteWork;
  /** Reads the work again; never fails. */
  reload: () => Promise<void>;
}

/** What the page of a work changes in the cloud, one change at a time. */
export function useOfficeWrites({ mutations, work, reload }: WrittenWork) {
  const { id: workId } = work;
  const { busy, error, run, clear } = useWriter();
  const [notice, setNotice] = useState<string | null>(null);
  const [isQueued, setQueued] = useState(false);
  const [isLocked, setLocked] = useState(false);
  if (!isLocked && isAlreadyInvoiced(error)) setLocked(true);

  function reread(): Promise<void> {
    // What the technician's phone shows must not wait for its next look at the cloud, nor a work that is theirs from now on.
    requestFieldWorksPull();
    return reload();
  }

  /** Answers whether a service has taken hours that were there before it. */
  async function billHours(): Promise<boolean> {
    try {
      const billed = await mutations.billHours(workId);
      if (billed) setNotice(billedText(billed));
      return billed !== null;
    } catch (error) {
      // The page says which hours are on no service.
      log.warn('interventi: ore non messe sul loro servizio', messageOf(error));
      return false;
    }
  }

  /** A dialog has changed the work by itself: what went wrong before it would read as if that had failed. */
  async function changedByDialog(told: string | null): Promise<void> {
    clear();
    setNotice(told);
    await billHours();
    await reread();
  }

  /** Busy until the work was read again: a second tap would write a note twice. What the change answers as a text is told. */
  async function send(change: () => Promise<unknown>, done: string | null = null): Promise<boolean> {
    const { ok } = await run(async () => {
      setNotice(null);
      const told = await change().catch((error: unknown) => {
        // The page may be out of date: whoever is refused sees why.
        if (serverAnswered(error)) void reread();
        throw error;
      });
      setNotice(typeof told === 'string' ? told : done);
      await reread();
    });
    return ok;
  }

  /** Several changes, of which the first may have been taken although a later one failed. */
  async function sendAll(changes: () => Promise<string | void>): Promise<void> {
    await run(async () => {
      setNotice(null);
      try {
        setNotice((await changes()) ?? null);
      } finally {
        await reread();
      }
    });
  }

  /** Nobody cancels what a colleague has done since the page was read: a step is taken from where the work is shown. */
  const step = (...changes: (() => Promise<unknown>)[]) =>
    async function take(): Promise<string | void> {
      const theirs = await mutations.changedByOthers(work, { status: undefined });
      if (theirs) return steppedText(theirs);
      for (const change of changes) await change();
    };

  /** The work as it is now, and nothing has changed, when others have changed the same since it was `seen`. */
  async function save({ staff, ...patch }: WorkPatch, seen: RemoteWork): Promise<boolean | RemoteWork> {
    if (staff) return send(() => mutations.changeStaff(workId, staff));
    let theirs: RemoteWork | null = null;
    const isSaved = await send(async () => {
      theirs = await mutations.changedByOthers(seen, patch);
      if (!theirs) await mutations.updateWork({ ...patch, id: workId });
    });
    return theirs ?? isSaved;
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
    billHours,
    reread,
    save,
    changeStatus: (status: WorkStatus) => send(step(toStatus(status))),
    cancel: () => send(step(() => mutations.cancelWork(workId))),
    split: (lineId: string) => send(() => mutations.splitWorkProductAtHourBank(lineId)),
    addNote: async (text: string) => text !== '' && (await send(() => mutations.addWorkNote(workId, text))),
    saveAnswers: (answers: readonly GivenAnswer[]) => send(answer(answers), 'Risposte salvate.'),
    sendReport: () =>
      send(async () => {
        await mutations.sendReport(workId);
        setQueued(true);
      }),
    closeWithAnswers: (answers: readonly GivenAnswer[]) =>
      sendAll(step(...(answers.length > 0 ? [answer(answers)] : []), toStatus('done'))),
    skip(reason: string) {
      // It stands there already when only the cancel failed the last time.
      const isNoted = work.notes.some(({ body }) => body === reason);
      const note = () => mutations.addWorkNote(workId, reason);
      return sendAll(step(...(isNoted ? [] : [note]), () => mutations.cancelWork(workId)));
    },
  };
}

export type OfficeWrites = ReturnType<typeof useOfficeWrites>;
