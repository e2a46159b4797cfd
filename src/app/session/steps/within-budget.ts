import { pause } from '../../../platform/pause';

/** Nobody waits longer than this for the cloud. */
export const SESSION_STEP_BUDGET_MS = 12_000;

/** Settles when the time is up. Steps that follow each other can share one, so that their waits don't add up. */
export const startBudget = (): Promise<void> => pause(SESSION_STEP_BUDGET_MS);

/** What the step answers, or the fallback when it fails or is late. A late step runs on to its end. */
export const withinBudget = <Answer, Fallback>(
  step: Promise<Answer>,
  fallback: Fallback,
  budget = startBudget(),
): Promise<Answer | Fallback> => Promise.race([step, budget.then(() => fallback)]).catch(() => fallback);
