import { executeGraphql } from '../../../api/execute-graphql';
import type { OperationDocument } from '../../../api/graphql-executor';
import { PosChecklistTemplateDocument, PosChecklistTemplatesDocument } from '../../../api/operations/works/checklists';
import {
  PosPreviewRecurringWorksDocument,
  PosStaffMembersDocument,
  PosWorkCatalogDocument,
  PosWorkTagsDocument,
  type WorkRecurrenceRuleInput,
} from '../../../api/operations/works/work-planning';
import { PosWorkDocument, PosWorksDocument } from '../../../api/operations/works/works';
import type { WorkListFilter } from '../../../domain/works/lists/work-list-filter';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { buildWorkFilter, type WorkListKind } from './work-filter';

/** Reads the operation's one field, anew whenever the variables say something else; without variables not at all. */
function useField<Answer, Variables>(
  document: OperationDocument<Record<string, Answer>, Variables>,
  variables: Variables | null,
) {
  return useRemoteQuery(
    variables && JSON.stringify(variables),
    async () => Object.values(await executeGraphql(document, variables!))[0]!,
  );
}

interface ListedWorks {
  locationId: string;
  filter: WorkListFilter;
  timeZone?: string | null;
  canReadContract: boolean;
  kind?: WorkListKind;
  enabled?: boolean;
}

export function useWorks({ locationId, filter, timeZone, canReadContract, kind, enabled = true }: ListedWorks) {
  const variables = { locationId, filter: buildWorkFilter(filter, timeZone, canReadContract, kind) };
  return useField(PosWorksDocument, enabled ? variables : null);
}

export const useWork = (locationId: string, id: string | null) =>
  useField(PosWorkDocument, id === null ? null : { locationId, id });

export const useWorkCatalog = (locationId: string, enabled: boolean) =>
  useField(PosWorkCatalogDocument, enabled ? { locationId } : null);

export const useStaffMembers = (locationId: string, enabled: boolean) =>
  useField(PosStaffMembersDocument, enabled ? { locationId } : null);

export const useWorkTags = (locationId: string, enabled: boolean) =>
  useField(PosWorkTagsDocument, enabled ? { locationId } : null);

export const useChecklistTemplates = (locationId: string, includeArchived: boolean, enabled = true) =>
  useField(PosChecklistTemplatesDocument, enabled ? { locationId, includeArchived } : null);

export const useChecklistTemplate = (locationId: string, id: string | null) =>
  useField(PosChecklistTemplateDocument, id === null ? null : { locationId, id });

/** When each work of a series would begin. */
export function usePreviewRecurringWorks(locationId: string, rule: WorkRecurrenceRuleInput | null) {
  return useRemoteQuery(rule && JSON.stringify({ locationId, rule }), async () =>
    rule ? (await executeGraphql(PosPreviewRecurringWorksDocument, { locationId, rule })).previewRecurringWorks : [],
  );
}
