import { type AnswerOf, flag, listOf, orNull, text, textOrNull, value } from '../../fields-of';
import type { ChecklistFieldKind } from '../../schema-enums';
import { operation } from '../../operation';

/** Bounds are decimal texts with a point. */
const CHECKLIST_FIELD_DEF = {
  id: text,
  kind: value<ChecklistFieldKind>(),
  label: text,
  required: flag,
  options: listOf(text),
  min: textOrNull,
  max: textOrNull,
  unit: textOrNull,
  /** Somebody has answered it: taken out, it is put away and not deleted. */
  hasAnswers: flag,
};
export interface ChecklistFieldDef extends AnswerOf<typeof CHECKLIST_FIELD_DEF> {}

const TEMPLATE = { id: text, name: text, archivedAt: textOrNull, updatedAt: text, fields: listOf(CHECKLIST_FIELD_DEF) };
export interface ChecklistTemplate extends AnswerOf<typeof TEMPLATE> {}

interface OfTemplate {
  locationId: string;
  id: string;
}

export const PosChecklistTemplatesDocument = operation<{ locationId: string; includeArchived: boolean }>(
  'query PosChecklistTemplates($locationId: ID!, $includeArchived: Boolean)',
)({ checklistTemplates: listOf({ $: 'locationId: $locationId, includeArchived: $includeArchived', ...TEMPLATE }) });

export const PosChecklistTemplateDocument = operation<OfTemplate>(
  'query PosChecklistTemplate($locationId: ID!, $id: ID!)',
)({ checklistTemplate: orNull({ $: 'locationId: $locationId, id: $id', ...TEMPLATE }) });

export interface ChecklistFieldInput {
  id?: string;
  kind: ChecklistFieldKind;
  label: string;
  required: boolean;
  options: readonly string[] | null;
  min: string | null;
  max: string | null;
  unit: string | null;
}

/** The whole template: a saved field that is missing goes. */
export interface SaveChecklistTemplateInput {
  id?: string;
  name: string;
  fields: readonly ChecklistFieldInput[];
}

export const PosSaveChecklistTemplateDocument = operation<{ locationId: string; input: SaveChecklistTemplateInput }>(
  'mutation PosSaveChecklistTemplate($locationId: ID!, $input: SaveChecklistTemplateInput!)',
)({ saveChecklistTemplate: { $: 'locationId: $locationId, input: $input', id: text } });

export const PosArchiveChecklistTemplateDocument = operation<OfTemplate>(
  'mutation PosArchiveChecklistTemplate($locationId: ID!, $id: ID!)',
)({ archiveChecklistTemplate: { $: 'locationId: $locationId, id: $id', id: text, archivedAt: textOrNull } });

export const PosDeleteChecklistTemplateDocument = operation<OfTemplate>(
  'mutation PosDeleteChecklistTemplate($locationId: ID!, $id: ID!)',
)({ deleteChecklistTemplate: value<boolean>({ $: 'locationId: $locationId, id: $id' }) });
