import { workErrorText } from '../../../sync/refusals/work-error-text';

/** What keeps a form from being saved: what is wrong with it, or else why the cloud didn't take it. */
export const problemOf = (wrong: string | null, error: unknown): string | null =>
  wrong ?? (error == null ? null : workErrorText(error));
