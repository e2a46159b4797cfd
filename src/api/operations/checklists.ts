import type { ChecklistFieldKind } from '../schema-enums';
import { graphql } from '../graphql-executor';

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

const TEMPLATE = 'id name archivedAt updatedAt fields { id kind label required options min max unit hasAnswers }';

interface OfTemplate {
  locationId: string;
  id: string;
}

export const PosChecklistTemplatesDocument = graphql<
  { checklistTemplates: ChecklistTemplate[] },
  { locationId: string; includeArchived: boolean }
>(`
  query PosChecklistTemplates($locationId: ID!, $includeArchived: Boolean) {
    checklistTemplates(locationId: $locationId, includeArchived: $includeArchived) { ${TEMPLATE} }
  }`);

export const PosChecklistTemplateDocument = graphql<{ checklistTemplate: ChecklistTemplate | null }, OfTemplate>(`
  query PosChecklistTemplate($locationId: ID!, $id: ID!) {
    checklistTemplate(locationId: $locationId, id: $id) { ${TEMPLATE} }
  }`);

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

export const PosSaveChecklistTemplateDocument = graphql<
  { saveChecklistTemplate: { id: string } },
  { locationId: string; input: SaveChecklistTemplateInput }
>(`
  mutation PosSaveChecklistTemplate($locationId: ID!, $input: SaveChecklistTemplateInput!) {
    saveChecklistTemplate(locationId: $locationId, input: $input) {
      id
    }
  }
`);

export const PosArchiveChecklistTemplateDocument = graphql<
  { archiveChecklistTemplate: Pick<ChecklistTemplate, 'archivedAt' | 'id'> },
  OfTemplate
>(`
  mutation PosArchiveChecklistTemplate($locationId: ID!, $id: ID!) {
    archiveChecklistTemplate(locationId: $locationId, id: $id) {
      id
      archivedAt
    }
  }
`);

export const PosDeleteChecklistTemplateDocument = graphql<{ deleteChecklistTemplate: boolean }, OfTemplate>(`
  mutation PosDeleteChecklistTemplate($locationId: ID!, $id: ID!) {
    deleteChecklistTemplate(locationId: $locationId, id: $id)
  }
`);
