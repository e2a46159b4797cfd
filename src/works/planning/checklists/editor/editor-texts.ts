import type { FormProblem } from '../../../../ui/kit/forms/form-problem';
import type { ChecklistEditorProblem } from '../model/validate-editor';

export const PROBLEM_TEXT: Readonly<Record<ChecklistEditorProblem['kind'], string>> = {
  name_missing: 'Dai un nome al modello.',
  label_missing: 'Scrivi la domanda.',
  options_missing: 'Aggiungi almeno un’opzione; le opzioni devono essere diverse.',
  range_invalid: 'Minimo e massimo sono numeri con al massimo tre decimali.',
  range_inverted: 'Il minimo è sopra il massimo.',
};

/** Each part of the form bears the key of its question. */
export function firstProblem([first]: readonly ChecklistEditorProblem[]): FormProblem | null {
  if (!first) return null;
  const part = first.kind === 'name_missing' ? 'name' : first.fieldKey;
  return { text: 'Alcuni campi vanno rivisti prima di poter salvare il modello.', part };
}

export const removedText = (count: number): string =>
  count === 1
    ? 'Hai tolto 1 campo. Salvando, si archivia se ha risposte e si elimina se non ne ha.'
    : `Hai tolto ${count} campi. Salvando, ognuno si archivia se ha risposte e si elimina se non ne ha.`;
