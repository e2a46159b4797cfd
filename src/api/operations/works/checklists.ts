import type { Selection } from '../../fields-of';
import type { ChecklistFieldKind } from '../../schema-enums';
import { operation } from '../../operation';

/** Bounds are decimal texts with a point. */
export interface ChecklistFieldDef {
  id: string;
  kind: ChecklistFieldKind;
  label: string;
  required: boolean;
  options: string[];
  min: string | null;
  max: string | null;
  unit: string | null;
  /** Somebody has answered it: taken out, it is put away and not deleted. */
  hasAnswers: boolean;
}

export interface ChecklistTemplate {
  id: string;
  name: string;
  archivedAt: string | null;
  updatedAt: string;
  fields: ChecklistFieldDef[];
}

const TEMPLATE: Selection<ChecklistTemplate> = {
  id: true,
  name: true,
  archivedAt: true,
  updatedAt: true,
  fields: {
    id: true,
    kind: true,
    label: true,
    required: true,
    options: true,
    min: true,
    max: true,
    unit: true,
    hasAnswers: true,
  },
};

interface OfTemplate {
  locationId: string;
  id: string;
}

export const PosChecklistTemplatesDocument = operation<
  { checklistTemplates: ChecklistTemplate[] },
  { locationId: string; includeArchived: boolean }
>('query PosChecklistTemplates($locationId: ID!, $includeArchived: Boolean)', {
  checklistTemplates: { $: 'locationId: $locationId, includeArchived: $includeArchived', ...TEMPLATE },
});

export const PosChecklistTemplateDocument = operation<{ checklistTemplate: ChecklistTemplate | null }, OfTemplate>(
  'query PosChecklistTemplate($locationId: ID!, $id: ID!)',
  { checklistTemplate: { $: 'locationId: $locationId, id: $id', ...TEMPLATE } },
);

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

export const PosSaveChecklistTemplateDocument = operation<
  { saveChecklistTemplate: { id: string } },
  { locationId: string; input: SaveChecklistTemplateInput }
>('mutation PosSaveChecklistTemplate($locationId: ID!, $input: SaveChecklistTemplateInput!)', {
  saveChecklistTemplate: { $: 'locationId: $locationId, input: $input', id: true },
});

export const PosArchiveChecklistTemplateDocument = operation<
  { archiveChecklistTemplate: Pick<ChecklistTemplate, 'archivedAt' | 'id'> },
  OfTemplate
>('mutation PosArchiveChecklistTemplate($locationId: ID!, $id: ID!)', {
  archiveChecklistTemplate: { $: 'locationId: $locationId, id: $id', id: true, archivedAt: true },
});

export const PosDeleteChecklistTemplateDocument = operation<{ deleteChecklistTemplate: boolean }, OfTemplate>(
  'mutation PosDeleteChecklistTemplate($locationId: ID!, $id: ID!)',
  { deleteChecklistTemplate: { $: 'locationId: $locationId, id: $id' } },
);
