import type { ChecklistFieldKind } from '../../../../src/api/schema-enums';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import type { CloudState } from '../../state';
import type { ChecklistFieldRecord, ChecklistTemplateRecord } from '../records';
import { refuseWork } from '../work';

interface GivenField {
  id?: string | null;
  kind: ChecklistFieldKind;
  label: string;
  required: boolean;
  options?: string[] | null;
  min?: string | null;
  max?: string | null;
  unit?: string | null;
}

const hasAnswers = (state: CloudState, fieldId: string) => state.checklistAnswers.where('fieldId', fieldId).length > 0;

export const templateView = (template: ChecklistTemplateRecord, { state }: CloudContext) => ({
  ...template,
  fields: template.fields.map((field) => ({ ...field, hasAnswers: hasAnswers(state, field.id) })),
});

function templateAt({ state }: CloudContext, locationId: string, id: string): ChecklistTemplateRecord {
  const template = state.checklistTemplates.get(id);
  if (template?.locationId !== locationId) throw refuseWork('checklist_template_not_found');
  return template;
}

const DECIMAL = /^-?\d{1,9}(\.\d{1,3})?$/;

function demandSound({ kind, label, options, min, max }: GivenField): void {
  if (!label.trim()) throw refuseWork('checklist_field_label_required');
  if (kind === 'CHOICE' || kind === 'MULTI_CHOICE') {
    const different = new Set(options?.map((option) => option.trim()));
    if (!options?.length || different.size < options.length || different.has('')) {
      throw refuseWork('checklist_field_options_invalid');
    }
  }
  const bounds = [min, max].filter((bound) => bound != null);
  const isInverted = bounds.length === 2 && Number(min) > Number(max);
  if (bounds.some((bound) => !DECIMAL.test(bound)) || isInverted) throw refuseWork('checklist_field_range_invalid');
}

/** The phrases for the report are written in the back office, and outlive what the till saves. */
function savedField({ clock }: CloudContext, old: ChecklistTemplateRecord | null, given: GivenField) {
  demandSound(given);
  const known = old?.fields.find(({ id }) => id === given.id);
  if (given.id && !known) throw refuseWork('checklist_field_not_found');
  if (known && known.kind !== given.kind) throw refuseWork('checklist_field_kind_immutable');
  const { kind, label, required, options, min = null, max = null, unit = null } = given;
  const reportPhrases = known?.reportPhrases ?? null;
  const field: ChecklistFieldRecord = {
    id: known?.id ?? clock.newId(),
    kind,
    label,
    required,
    options: options ?? [],
    min,
    max,
    unit,
    reportPhrases,
  };
  return field;
}

interface GivenTemplate {
  id?: string | null;
  name: string;
  fields: GivenField[];
}

export function saveTemplate({ locationId, input }: AtLocation & { input: GivenTemplate }, context: CloudContext) {
  const old = input.id ? templateAt(context, locationId, input.id) : null;
  const name = input.name.trim();
  if (!name) throw refuseWork('checklist_template_name_required');
  const saved = context.state.checklistTemplates.put({
    id: old?.id ?? context.clock.newId(),
    locationId,
    name,
    archivedAt: old?.archivedAt ?? null,
    updatedAt: context.nextInstant(),
    fields: input.fields.map((field) => savedField(context, old, field)),
  });
  return templateView(saved, context);
}

export function archiveTemplate({ locationId, id }: AtLocation & { id: string }, context: CloudContext) {
  const template = templateAt(context, locationId, id);
  const archivedAt = template.archivedAt ?? context.nextInstant();
  return templateView(context.state.checklistTemplates.put({ ...template, archivedAt }), context);
}

export function deleteTemplate({ locationId, id }: AtLocation & { id: string }, context: CloudContext): boolean {
  const { state } = context;
  if (templateAt(context, locationId, id).archivedAt === null) throw refusal('DELETE_BLOCKED', 'not_archived');
  const users = [
    ...state.works.where('checklistTemplateId', id),
    ...state.workServices.where('checklistTemplateId', id),
    ...state.checklistAnswers.where('templateId', id),
  ];
  if (users.length > 0) throw refusal('DELETE_BLOCKED', 'in_use');
  state.checklistTemplates.delete(id);
  return true;
}
