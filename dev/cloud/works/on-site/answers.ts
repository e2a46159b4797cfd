/*
 * Takes the answers to the checklists of a work, either about the work as a whole or about one
 * asset in it. Both ways first open the work and gather the groups of questions that apply, then
 * let answer check and store the values, and at last read the fields back for the reply. Answers
 * are kept apart by work, subject and field, so the same question can be answered separately for
 * several assets.
 */
import { ChecklistFieldKind } from '../../../../src/api/schema-enums';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { CloudState } from '../../state';
import type { ChecklistFieldRecord, WorkRecord } from '../records';
import { changeWork, openWork, refuseWork } from '../work';
import {
  answeredFields,
  answerId,
  checklistsOf,
  WHOLE_WORK,
  type AnswerSubject,
  type ChecklistGroup,
} from './checklists';
import { lineAt } from './lines';

interface GivenAnswer {
  fieldId: string;
  value?: unknown;
}

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
/**
 * True for an empty list as well, but isEmpty has turned that into a deletion before the check.
 */
const isListOf = (value: unknown, fits: (element: string) => boolean) =>
  Array.isArray(value) && value.every((element) => isText(element) && fits(element));

/**
 * The key alone won't do: the file must be known and have content.
 */
const isUploaded = (state: CloudState, key: unknown) => isText(key) && Boolean(state.files.get(key)?.content);

/**
 * Decides by the kind of the question; the Record type makes the compiler demand an entry for any
 * new kind.
 */
const FITS: Record<ChecklistFieldKind, (value: unknown, field: ChecklistFieldRecord, state: CloudState) => boolean> = {
  YES_NO: (value) => value === 'yes' || value === 'no' || value === 'na',
  CHOICE: (value, { options }) => isText(value) && options.includes(value),
  MULTI_CHOICE: (value, { options }) => isListOf(value, (option) => options.includes(option)),
  TEXT: isText,
  // A number travels as text with a dot: "-12.5" fits, while "12,5", "1.2345" and the number 12.5
  // itself don't.
  NUMBER: (value) => isText(value) && /^-?\d{1,9}(\.\d{1,3})?$/.test(value),
  PHOTO: (value, _field, state) => isListOf(value, (key) => isUploaded(state, key)),
  SIGNATURE: (value, _field, state) => isUploaded(state, value),
};

/**
 * Blank text isn't empty in this sense: "" goes on to the check and is refused, while null or []
 * deletes the answer.
 */
const isEmpty = (value: unknown) => value == null || (Array.isArray(value) && value.length === 0);

function answer(
  { state }: CloudContext,
  work: WorkRecord,
  subject: AnswerSubject,
  groups: readonly ChecklistGroup[],
  answers: readonly GivenAnswer[],
): void {
  // Values are stored one by one, so a refusal halfway leaves the earlier ones in the state unless
  // the caller undoes them, as allOrNothing does.
  for (const { fieldId, value } of answers) {
    const id = answerId(work.id, subject, fieldId);
    const template = groups.find((group) => group.template.fields.some((field) => field.id === fieldId))?.template;
    // The question as it was when first answered wins over the template of today, so a choice is
    // still checked against the options it was given with.
    const field = state.checklistAnswers.get(id)?.field ?? template?.fields.find((known) => known.id === fieldId);
    if (!field || !template) throw refuseWork('checklist_field_not_found');
    if (isEmpty(value)) {
      state.checklistAnswers.delete(id);
      continue;
    }
    if (!FITS[field.kind](value, field, state)) throw refuseWork('checklist_value_invalid');
    const given = value as string | string[];
    // The question is stored with the answer, which is what later lookups above fall back on
    // first.
    state.checklistAnswers.put({
      id,
      workId: work.id,
      ...subject,
      templateId: template.id,
      fieldId,
      field,
      value: given,
    });
  }
}

/** What was answered about a finished work is only the office's to change. */
function openChecklist(context: CloudContext, locationId: string, workId: string): WorkRecord {
  const { work, scope } = openWork(context, locationId, workId, 'report');
  // Changing one's mind about a finished work needs a scope other than "own".
  if (work.status === 'done' && scope === 'own') throw refuseWork('work_checklist_closed');
  return work;
}

export function answerChecklist(
  { locationId, input }: AtLocation & { input: { workId: string; answers: GivenAnswer[] } },
  context: CloudContext,
) {
  const work = openChecklist(context, locationId, input.workId);
  const groups = checklistsOf(context.state, work).filter(({ perAsset }) => !perAsset);
  answer(context, work, WHOLE_WORK, groups, input.answers);
  changeWork(context, work);
  // Gives the fields of all groups about the whole work, not just those answered in this call.
  return { fields: groups.flatMap(({ template }) => answeredFields(context.state, work.id, WHOLE_WORK, template)) };
}

interface AssetAnswers {
  workId: string;
  assetId: string;
  workProductId?: string | null;
  answers: GivenAnswer[];
}

export function answerAssetChecklist(
  { locationId, input }: AtLocation & { input: AssetAnswers },
  context: CloudContext,
) {
  const { state } = context;
  const work = openChecklist(context, locationId, input.workId);
  const { assetId, workProductId = null } = input;
  if (!work.assets.some((asset) => asset.assetId === assetId)) throw refuseWork('asset_code_unknown');
  const serviceId = workProductId && lineAt(context, work, workProductId).serviceId;
  // Without a line, all checklists for assets count; with one, only those that belong to its
  // service.
  const groups = checklistsOf(state, work).filter(
    ({ perAsset, serviceIds }) => perAsset && (serviceId === null || serviceIds.includes(serviceId)),
  );
  // Holds the service and not the line, so two lines of the same service share their answers about
  // an asset.
  const subject = { assetId, serviceId };
  answer(context, work, subject, groups, input.answers);
  changeWork(context, work);
  const fields = groups.flatMap(({ template }) => answeredFields(state, work.id, subject, template));
  // Names the first group's template, or null when none applies, though the fields come from all
  // the groups.
  return { assetId, workProductId, templateId: groups[0]?.template.id ?? null, checklist: { fields } };
}
