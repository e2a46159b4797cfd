import { Observed } from '../../../platform/observed';

/** What the open form holds that nobody saved yet. */
export interface CatalogEditDraft {
  dirty: boolean;
  /** Why it can't be saved right now. */
  blockedReason(): string | undefined;
  /** True when it went through; the form closes then. */
  save(): Promise<boolean>;
}

/** Only one form is open at a time. */
export const catalogEditDraft = new Observed<CatalogEditDraft | null>(null);
export const hasUnsavedCatalogEdit = (): boolean => catalogEditDraft.get()?.dirty === true;
