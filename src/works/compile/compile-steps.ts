import type { WorkCapabilities } from '../../domain/works/capabilities';
import type { FieldWork } from '../../domain/works/field-work';
import { workLevelGroups } from './cards/detail-cards';

const STEP_IDS = ['assets', 'services', 'checklists', 'hours', 'notes', 'photos', 'signature', 'summary'] as const;
export type CompileStepId = (typeof STEP_IDS)[number];

const TASK_STEPS: readonly CompileStepId[] = ['checklists', 'notes', 'photos', 'summary'];

/** What has to be gone through on site, in this order. */
export function compileSteps(work: FieldWork): CompileStepId[] {
  const hasNothing: Partial<Record<CompileStepId, boolean>> = {
    assets: work.expectedAssets.length === 0,
    checklists: workLevelGroups(work).length === 0,
  };
  return (work.kind === 'TASK' ? TASK_STEPS : STEP_IDS).filter((step) => !hasNothing[step]);
}

const RIGHT_FOR: Partial<Record<CompileStepId, keyof WorkCapabilities>> = {
  checklists: 'report',
  hours: 'hours',
  photos: 'report',
  signature: 'report',
};

/**
 * Those in which this person may record something: the cloud refuses the rest, and all that comes after it waits. The
 * services are there to be read too, unless there are none.
 */
export const allowedSteps = (work: FieldWork, caps: WorkCapabilities): CompileStepId[] =>
  compileSteps(work).filter((step) => {
    if (step === 'services') return caps.lines || work.lines.length > 0;
    const right = RIGHT_FOR[step];
    return !right || caps[right];
  });
