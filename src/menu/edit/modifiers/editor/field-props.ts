import type { ModifierGroupDraft } from '../draft/modifier-group-draft';

export interface FieldProps {
  draft: ModifierGroupDraft;
  /** Why nothing can be changed now. */
  offReason?: string;
  /** Does nothing while nothing can be changed. */
  change(edit: (draft: ModifierGroupDraft) => ModifierGroupDraft): void;
}
