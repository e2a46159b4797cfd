import { missingText, type ChecklistSave } from '../../../../../domain/works/checklists/answers/checklist-save';
import type { FormProblem } from '../../../../../ui/kit/forms/form-problem';

/** What keeps the answers from being saved. Each part of the form bears the id of its question. */
export function savedProblem(save: Exclude<ChecklistSave, { ok: true }>): FormProblem {
  if (save.problem === 'missing') return { text: missingText(save.missing), part: save.missing[0]?.fieldId };
  return {
    text: 'Una risposta non è un numero: usa le cifre e, se serve, la virgola.',
    part: save.fieldIds[0],
  };
}
