import type { GraphqlExecutor } from '../../../api/graphql-executor';
import { oncePerInput } from '../../../api/once-per-input';
import {
  PosArchiveChecklistTemplateDocument,
  PosChecklistTemplateDocument,
  PosDeleteChecklistTemplateDocument,
  PosSaveChecklistTemplateDocument,
  type SaveChecklistTemplateInput,
} from '../../../api/operations/works/checklists';

export function checklistTemplateMutations(executor: GraphqlExecutor, locationId: string) {
  const send = oncePerInput(executor);
  return {
    fetchTemplate: async (id: string) =>
      (await executor.execute(PosChecklistTemplateDocument, { locationId, id })).checklistTemplate,
    save: (input: SaveChecklistTemplateInput) => send(PosSaveChecklistTemplateDocument, { locationId, input }),
    archive: async (id: string) =>
      (await executor.execute(PosArchiveChecklistTemplateDocument, { locationId, id })).archiveChecklistTemplate,
    remove: async (id: string) =>
      (await executor.execute(PosDeleteChecklistTemplateDocument, { locationId, id })).deleteChecklistTemplate,
  };
}

export type ChecklistTemplateMutations = ReturnType<typeof checklistTemplateMutations>;
