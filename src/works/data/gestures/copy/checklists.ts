import type { AnswerValue, FieldAnswer, FieldAssetChecklist, FieldWork } from '../../../../domain/works/field-work';

export interface FieldReply {
  fieldId: string;
  /** Null clears the answer. */
  value: AnswerValue | null;
}

/** Only the cloud judges whether a number is out of range. */
const answerOf = ({ value }: FieldReply): FieldAnswer | null => (value === null ? null : { value, outOfRange: false });

export function withChecklistAnswers(work: FieldWork, replies: readonly FieldReply[]): FieldWork {
  const byField = new Map(replies.map((reply) => [reply.fieldId, reply]));
  const answered = <Field extends { fieldId: string }>(field: Field): Field => {
    const reply = byField.get(field.fieldId);
    return reply ? { ...field, answer: answerOf(reply) } : field;
  };
  const checklists = work.checklists.map((entry) => ({
    ...entry,
    checklist: { ...entry.checklist, fields: entry.checklist.fields.map(answered) },
  }));
  return { ...work, checklists };
}

export function withAssetChecklistAnswers(
  work: FieldWork,
  {
    assetId,
    workProductId,
    answers,
  }: { assetId: string; workProductId: string | null; answers: readonly FieldReply[] },
): FieldWork {
  const existing = work.assetChecklists.find(
    (entry) => entry.assetId === assetId && (entry.workProductId ?? null) === workProductId,
  );
  const template = work.checklists.find(
    ({ perAsset, workProductIds }) => perAsset && (workProductId === null || workProductIds.includes(workProductId)),
  );
  const fields = new Map(existing?.checklist.fields.map((field) => [field.fieldId, field]));
  for (const reply of answers) fields.set(reply.fieldId, { fieldId: reply.fieldId, answer: answerOf(reply) });
  const merged: FieldAssetChecklist = {
    assetId,
    templateId: existing?.templateId ?? template?.templateId ?? '',
    workProductId,
    checklist: { fields: [...fields.values()] },
  };
  const { assetProgress } = work;
  return {
    ...work,
    assetChecklists: [...work.assetChecklists.filter((entry) => entry !== existing), merged],
    assetProgress: existing ? assetProgress : { ...assetProgress, done: assetProgress.done + 1 },
  };
}
