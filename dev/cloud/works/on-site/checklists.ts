/*
 * Decides which checklist templates apply to a work and which of their questions are still open.
 * checklistsOf gathers the groups from the work and its lines; missingFieldIds then takes those
 * asked about the work as a whole and missingAssetIds those asked per asset. Answers are found by
 * an id built from work, subject and field, so whoever stores an answer has to build that id with
 * answerId. An answer keeps a copy of its question, and answeredFields can show it after the
 * template has changed.
 */
import type { CloudState } from '../../state';
import type { ChecklistAnswerRecord, ChecklistFieldRecord, ChecklistTemplateRecord, WorkRecord } from '../records';

/** One template of a work, asked for the work itself or for the services that brought it along. */
export interface ChecklistGroup {
  template: ChecklistTemplateRecord;
  source: 'MANUAL' | 'SERVICE';
  perAsset: boolean;
  serviceIds: readonly string[];
}

export function checklistsOf(state: CloudState, work: WorkRecord): ChecklistGroup[] {
  const chosen = state.checklistTemplates.get(work.checklistTemplateId);
  const groups = new Map<string, ChecklistGroup>();
  // Set before the services are walked, so the template chosen by hand comes first in the result.
  if (chosen) groups.set('', { template: chosen, source: 'MANUAL', perAsset: false, serviceIds: [] });
  for (const { serviceId } of state.workLines.where('workId', work.id)) {
    const { checklistTemplateId, perAsset } = state.workServices.get(serviceId)!;
    const template = state.checklistTemplates.get(checklistTemplateId);
    if (!template) continue;
    // A template that one service asks per asset and another for the whole work makes two groups,
    // t1 true and t1 false.
    const key = `${template.id} ${perAsset}`;
    // The set lists a service once even if the work has several lines of it; for a new group it
    // starts out empty.
    const serviceIds = new Set(groups.get(key)?.serviceIds).add(serviceId);
    groups.set(key, { template, source: 'SERVICE', perAsset, serviceIds: [...serviceIds] });
  }
  return [...groups.values()];
}

/** Whom an answer is about: null stands for the work as a whole. */
export interface AnswerSubject {
  assetId: string | null;
  serviceId: string | null;
}

export const WHOLE_WORK: AnswerSubject = { assetId: null, serviceId: null };

/**
 * Null joins as nothing but keeps its slash: field f1 about the whole of w1 is w1///f1, and about
 * asset a1 for service s1 it is w1/a1/s1/f1.
 */
export const answerId = (workId: string, { assetId, serviceId }: AnswerSubject, fieldId: string) =>
  [workId, assetId, serviceId, fieldId].join('/');

export const answerTo = (state: CloudState, workId: string, subject: AnswerSubject, fieldId: string) =>
  state.checklistAnswers.get(answerId(workId, subject, fieldId));

/**
 * Judged by the limits copied into the answer, not by those of the template today. The limits
 * themselves are in range: with a maximum of 8, 8 passes and 8.5 does not. A null limit leaves
 * that side open.
 */
const isOutOfRange = ({ field, value }: ChecklistAnswerRecord) =>
  field.kind === 'NUMBER' &&
  ((field.min !== null && Number(value) < Number(field.min)) ||
    (field.max !== null && Number(value) > Number(field.max)));

/**
 * The copy kept in the answer is spread over the current field, so an answered question reads as
 * it did when it was answered.
 */
const answeredField = (field: ChecklistFieldRecord, answer: ChecklistAnswerRecord | undefined) => ({
  ...field,
  ...answer?.field,
  fieldId: field.id,
  answer: answer ? { value: answer.value, outOfRange: isOutOfRange(answer) } : null,
});

/** The questions of today, and those of yesterday that were answered then. */
export function answeredFields(
  state: CloudState,
  workId: string,
  subject: AnswerSubject,
  { id, fields }: ChecklistTemplateRecord,
) {
  // Answers of this template and subject whose field is no longer in it. They follow the current
  // fields in the result.
  const gone = state.checklistAnswers
    .where('workId', workId)
    .filter((answer) => answer.templateId === id && answer.assetId === subject.assetId)
    .filter((answer) => answer.serviceId === subject.serviceId && !fields.some((field) => field.id === answer.fieldId))
    .map(({ field }) => field);
  return [...fields, ...gone].map((field) => answeredField(field, answerTo(state, workId, subject, field.id)));
}

/**
 * A stored answer is enough to count as given; its value is not looked at. Optional fields are
 * passed over.
 */
const missingIn = (state: CloudState, workId: string, subject: AnswerSubject, groups: readonly ChecklistGroup[]) =>
  groups
    .flatMap(({ template }) => template.fields)
    .filter(({ id, required }) => required && !answerTo(state, workId, subject, id))
    .map(({ id }) => id);

/**
 * Groups asked per asset are left out here, since missingAssetIds counts them by asset.
 */
export const missingFieldIds = (state: CloudState, work: WorkRecord): string[] =>
  missingIn(
    state,
    work.id,
    WHOLE_WORK,
    checklistsOf(state, work).filter(({ perAsset }) => !perAsset),
  );

/** An asset is done once it was found and everything that its service asks about it is answered. */
export function missingAssetIds(state: CloudState, work: WorkRecord): string[] {
  const groups = checklistsOf(state, work).filter(({ perAsset }) => perAsset);
  return work.assets
    .filter(({ assetId, serviceId, scanned }) => {
      // An asset without a service is asked nothing, so being scanned is enough for it.
      const asked = groups.filter(({ serviceIds }) => serviceId !== null && serviceIds.includes(serviceId));
      // An asset that was scanned but lacks one required answer is still missing, and so is one
      // with its answers given that was not scanned.
      return !scanned || missingIn(state, work.id, { assetId, serviceId }, asked).length > 0;
    })
    .map(({ assetId }) => assetId);
}
