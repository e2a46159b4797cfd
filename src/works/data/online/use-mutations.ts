import { useMemo } from 'react';
import { graphqlExecutor } from '../../../api/execute-graphql';
import { checklistTemplateMutations } from './template-mutations';
import type { ChecklistTemplateMutations } from './template-mutations';
import { workMutations } from './work-mutations';
import type { WorkMutations } from './work-mutations';

export const useWorkMutations = (locationId: string, office = false): WorkMutations =>
  useMemo(() => workMutations(graphqlExecutor, locationId, office), [locationId, office]);

export const useChecklistTemplateMutations = (locationId: string): ChecklistTemplateMutations =>
  useMemo(() => checklistTemplateMutations(graphqlExecutor, locationId), [locationId]);
