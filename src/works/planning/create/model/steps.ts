import { wallDiffMinutes } from '../../../../domain/works/times/day-time';
import { REMIND_DAYS_PROBLEM, remindDaysInvalid } from '../../form/assign/remind-days';
import type { Planner } from './planner';
import type { WorkDraft } from './work-draft';

export type CreateStep = 'who' | 'where' | 'what' | 'when' | 'summary';

export const STEP_LABEL: Record<CreateStep, string> = {
  who: 'Chi',
  where: 'Dove',
  what: 'Cosa',
  when: 'Quando',
  summary: 'Riepilogo',
};

export const STEP_PROBLEM_TEXT = {
  customer_missing: 'Scegli il cliente: ogni intervento ne ha uno.',
  address_missing: 'Scegli dove si fa: ogni intervento ha un indirizzo.',
  instructions_missing: "Scrivi che cosa c'è da fare.",
  title_or_instructions_missing: "Scrivi il titolo o che cosa c'è da fare.",
  end_not_after_start: "L'ora di fine deve essere dopo quella di inizio.",
  remind_invalid: REMIND_DAYS_PROBLEM,
} as const;

export type StepProblem = keyof typeof STEP_PROBLEM_TEXT;

export const createSteps = ({ choosesCustomer }: Planner): readonly CreateStep[] =>
  choosesCustomer ? ['who', 'where', 'what', 'when', 'summary'] : ['what', 'when', 'summary'];

const BLOCKERS: Record<CreateStep, (draft: WorkDraft, isTask: boolean) => StepProblem | null> = {
  who: ({ customer }) => (customer ? null : 'customer_missing'),
  where: ({ addressId }) => (addressId ? null : 'address_missing'),
  what({ title, instructions }, isTask) {
    if (instructions.trim() || (isTask && title.trim())) return null;
    return isTask ? 'title_or_instructions_missing' : 'instructions_missing';
  },
  when({ start, end, remind }, isTask) {
    if (start && end && wallDiffMinutes(start, end) <= 0) return 'end_not_after_start';
    return isTask && remindDaysInvalid(remind) ? 'remind_invalid' : null;
  },
  summary: () => null,
};

export const stepBlocker = (step: CreateStep, draft: WorkDraft, isTask: boolean): StepProblem | null =>
  BLOCKERS[step](draft, isTask);

export function firstBlockedStep(steps: readonly CreateStep[], draft: WorkDraft, isTask: boolean) {
  for (const step of steps) {
    const problem = stepBlocker(step, draft, isTask);
    if (problem) return { step, problem };
  }
  return null;
}

/** The step itself at either end. */
export const neighbourStep = (steps: readonly CreateStep[], step: CreateStep, by: number): CreateStep =>
  steps[steps.indexOf(step) + by] ?? step;
