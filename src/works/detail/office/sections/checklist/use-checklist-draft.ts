import { useMemo, useState } from 'react';
import type { GivenAnswer } from '../../../../../api/operations/works/work-changes';
import {
  checklistDirty,
  draftFromChecklist,
  type ChecklistAnswerField,
  type ChecklistDraft,
  type DraftValue,
} from '../../../../../domain/works/checklists/answers/checklist-draft';
import {
  prepareChecklistSave,
  type ChecklistSave,
} from '../../../../../domain/works/checklists/answers/checklist-save';
import { draftAfterRead } from './draft-after-read';

interface EditedChecklist {
  draft: ChecklistDraft;
  /** The saved answers that were seen last, to tell a read that brings others. */
  seen: ChecklistDraft;
  /** The draft that was saved last, until a read brings it back. */
  sent: ChecklistDraft | null;
  problem: Exclude<ChecklistSave, { ok: true }> | null;
}

/** The answers of a task while somebody changes them. */
export function useChecklistDraft(
  fields: readonly ChecklistAnswerField[],
  editable: boolean,
  onSave: (answers: readonly GivenAnswer[]) => Promise<boolean>,
) {
  const saved = useMemo(() => draftFromChecklist(fields), [fields]);
  const [edited, setEdited] = useState<EditedChecklist>({ draft: saved, seen: saved, sent: null, problem: null });
  if (edited.seen !== saved && JSON.stringify(edited.seen) !== JSON.stringify(saved)) {
    setEdited({ seen: saved, ...draftAfterRead({ fields, ...edited, saved: edited.seen }), problem: null });
  }
  const edit = (changes: Partial<EditedChecklist>) => setEdited((before) => ({ ...before, ...changes }));

  const { draft, problem } = edited;

  function prepare(complete: boolean): ChecklistSave {
    const result = prepareChecklistSave({ fields, draft, saved, complete });
    edit({ problem: result.ok ? null : result });
    return result;
  }

  async function save(): Promise<void> {
    const result = prepare(false);
    if (!result.ok || result.answers.length === 0) return;
    edit({ sent: draft });
    if (!(await onSave(result.answers))) edit({ sent: null });
  }

  return {
    shown: editable ? draft : saved,
    dirty: editable && checklistDirty(fields, draft, saved),
    problem: editable ? problem : null,
    change: (fieldId: string, value: DraftValue) =>
      setEdited((before) => ({ ...before, draft: { ...before.draft, [fieldId]: value }, problem: null })),
    prepare,
    save,
  };
}
