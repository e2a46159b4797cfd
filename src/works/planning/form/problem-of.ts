import { isNetworkFailure, workErrorText } from '../../../sync/refusals/work-error-text';

/**
 * What keeps a form from being saved: what is wrong with it, or else why the cloud didn't take it. One that makes something
 * new says where that is then `found`: the same again makes no second one, but whoever corrects it after an answer was lost does.
 */
export function problemOf(wrong: string | null | undefined, error: unknown, found?: string | null): string | null {
  if (wrong != null || error == null) return wrong ?? null;
  const hint =
    found && isNetworkFailure(error) ? ` Potrebbe esserci già: prima di cambiare qualcosa guarda ${found}.` : '';
  return workErrorText(error) + hint;
}
