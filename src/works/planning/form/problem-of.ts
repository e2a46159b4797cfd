import { isNetworkFailure, workErrorText } from '../../../sync/refusals/work-error-text';

/** What keeps a form from being saved: what is wrong with it, or else why the cloud didn't take it. */
export const problemOf = (wrong: string | null, error: unknown): string | null =>
  wrong ?? (error == null ? null : workErrorText(error));

/**
 * For a form that makes something new, which is then found `inPlace`. The same again makes no second one, but whoever
 * corrects it after an answer was lost sends another.
 */
export function creationProblemOf(wrong: string | null, error: unknown, inPlace: string): string | null {
  const problem = problemOf(wrong, error);
  const isUnknown = wrong === null && error != null && isNetworkFailure(error);
  return isUnknown ? `${problem} Potrebbe esserci già: prima di cambiare qualcosa guarda ${inPlace}.` : problem;
}
