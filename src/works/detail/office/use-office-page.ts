import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { hourlyLines, unbilledHours } from '../../../domain/works/billed-hours';
import { isOpenWork } from '../../../domain/works/field-work';
import { useTill } from '../../../ui/navigation/till';
import { useWorkMutations } from '../../data/online/use-mutations';
import { useNow } from '../use-now';
import { officeFacts } from './office-facts';
import type { OfficeDialog, ShownWork } from './office-view';
import type { ChecklistHandle } from './sections/checklist/checklist-section';
import { useJumps } from './use-jumps';
import { useOfficeWrites } from './use-office-writes';
import { useOpening } from '../use-opening';
import { useSectionEdits } from './use-section-edits';
import { useStaffNames } from './use-staff-names';
import { useTagNames } from './use-tag-names';

/** All that the parts of the page share. */
export function useOfficePage({ reload, ...view }: ShownWork) {
  const { work } = view;
  // The dialogs share them: a line whose answer was lost is still the same one when its dialog is opened again.
  const mutations = useWorkMutations(useTill().locationId);
  const writes = useOfficeWrites({ mutations, work, reload });
  const edits = useSectionEdits(work, writes);
  const dialogs = useOpening<OfficeDialog>();
  const [isWritingNote, setWritingNote] = useState(false);
  const [hasUnsavedNote, setNoteTyped] = useState(false);
  const checklist = useRef<ChecklistHandle>(null);
  const [hasUnsavedAnswers, setAnswersUnsaved] = useState(false);
  const [answersProblem, setAnswersProblem] = useState<string | null>(null);
  const jumps = useJumps();
  const tagNames = useTagNames(view.work.tagIds);
  const staffNames = useStaffNames(view.work, view.caps.staffRead);
  const now = useNow(view.work);
  const facts = officeFacts({ ...view, locked: writes.isLocked }, now);

  // A service may have come from elsewhere since the hours were told. What is done may be on an invoice already.
  const mayBill = facts.caps.priority && facts.caps.hours && facts.mayEditLines && isOpenWork(work);
  const isToBill =
    mayBill && unbilledHours(work.lines, work.segments).length > 0 && hourlyLines(work.lines).length === 1;
  const billHours = useEffectEvent(async () => (await writes.billHours()) && reload());
  useEffect(() => {
    if (isToBill) void billHours();
  }, [isToBill]);

  function closeTask(): void {
    const answers = facts.questions.length > 0 && facts.answers.editable && checklist.current?.prepare(true);
    if (!answers) return void writes.changeStatus('done');
    if (answers.ok) void writes.closeWithAnswers(answers.answers);
  }

  function onPrimary(): void {
    switch (facts.plan.primary?.kind) {
      case 'complete':
        return dialogs.open({ kind: 'record', markDone: true });
      case 'close':
        return closeTask();
      case 'schedule':
        if (edits.openSection) return;
        edits.start('quando');
        return jumps.jumpTo('quando');
    }
  }

  return {
    ...view,
    now,
    mutations,
    facts,
    writes,
    edits,
    dialogs,
    jumps,
    isWritingNote,
    setWritingNote,
    hasUnsavedNote,
    setNoteTyped,
    checklist,
    hasUnsavedAnswers,
    setAnswersUnsaved,
    answersProblem,
    setAnswersProblem,
    tagNames,
    staffNames,
    onPrimary,
    /** Another page in the place of this one would lose something. */
    isHeld: edits.openSection !== null || dialogs.opening !== null || hasUnsavedAnswers || isWritingNote,
  };
}

export type OfficePage = ReturnType<typeof useOfficePage>;
