/** A ready-made checklist that a business can start from. */
export interface ChecklistModel {
  name: string;
  fields: readonly ChecklistModelField[];
}

export interface ChecklistModelField {
  kind: 'yes_no' | 'choice' | 'number' | 'text' | 'photo';
  label: string;
  required: boolean;
  /** Only of a choice. */
  options?: readonly string[];
  /** What the work's report says, by answer. "{numero}" stands for the number, "{bene}" for the assets. */
  reportPhrases?: Readonly<Record<string, string>>;
}

/** Without a phrase for "no" the report repeats the question. */
export const yesNo = (label: string, yes: string, no?: string): ChecklistModelField => ({
  kind: 'yes_no',
  label,
  required: true,
  reportPhrases: no === undefined ? { yes } : { yes, no },
});

export const choice = (label: string, reportPhrases: Readonly<Record<string, string>>): ChecklistModelField => ({
  kind: 'choice',
  label,
  required: true,
  options: Object.keys(reportPhrases),
  reportPhrases,
});

export const number = (label: string, phrase: string): ChecklistModelField => ({
  kind: 'number',
  label,
  required: true,
  reportPhrases: { number: phrase },
});

export const text = (label: string): ChecklistModelField => ({ kind: 'text', label, required: true });

export const photo = (label = 'Foto'): ChecklistModelField => ({ kind: 'photo', label, required: false });

export const optional = (field: ChecklistModelField): ChecklistModelField => ({ ...field, required: false });
