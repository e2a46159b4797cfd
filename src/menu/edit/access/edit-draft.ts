/** What the open form holds that nobody saved yet. */
export interface CatalogEditDraft {
  dirty: boolean;
  /** Why it can't be saved right now. */
  blockedReason(): string | undefined;
  /** True when it went through; the form closes then. */
  save(): Promise<boolean>;
}

let open: CatalogEditDraft | null = null;

/** Only one form is open at a time. */
export function setCatalogEditDraft(draft: CatalogEditDraft | null): void {
  open = draft;
}

export const catalogEditDraft = (): CatalogEditDraft | null => open;
export const hasUnsavedCatalogEdit = (): boolean => open?.dirty === true;
