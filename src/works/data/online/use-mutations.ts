import { useMemo } from 'react';
import { graphqlExecutor } from '../../../api/execute-graphql';
import { checklistTemplateMutations, type ChecklistTemplateMutations } from './template-mutations';
import { workMutations, type WorkMutations } from './work-mutations';

export const useWorkMutations = (locationId: string, office = false): WorkMutations =>
  useMemo(() => workMutations(graphqlExecutor, locationId, office), [locationId, office]);

export const useChecklistTemplateMutations = (locationId: string): ChecklistTemplateMutations =>
  useMemo(() => checklistTemplateMutations(graphqlExecutor, locationId), [locationId]);
