import type { AnswerValue, FieldChecklistField } from '../../../domain/works/field-work';

export type Photos = Extract<AnswerValue, readonly unknown[]>;

/** Something that photos are asked for: of the whole work, or of one of its assets. */
export interface PhotoQuestion {
  assetId: string | null;
  fieldId: string;
}

interface Answered {
  fieldId: string;
  answer: { value: AnswerValue } | null;
}

interface AnsweredWork {
  checklists: readonly { checklist: { fields: readonly (Answered & Pick<FieldChecklistField, 'kind'>)[] } }[];
  assetChecklists: readonly { assetId: string; checklist: { fields: readonly Answered[] } }[];
}

const isList = (value: AnswerValue | undefined): value is Photos => Array.isArray(value);

/** The photos that answer a question; null when nobody asks for any there. */
export function photosOn({ checklists, assetChecklists }: AnsweredWork) {
  const asked = checklists.flatMap(({ checklist }) => checklist.fields).filter(({ kind }) => kind === 'PHOTO');
  return ({ assetId, fieldId }: PhotoQuestion): Photos | null => {
    if (!asked.some((field) => field.fieldId === fieldId)) return null;
    const ofAsset = assetChecklists
      .filter((entry) => entry.assetId === assetId)
      .flatMap(({ checklist }) => checklist.fields);
    const lists = (assetId === null ? asked : ofAsset)
      .filter((field) => field.fieldId === fieldId)
      .map(({ answer }) => answer?.value);
    // Two services may ask for the same of an asset.
    return [...new Set(lists.filter(isList).flat())];
  };
}
