/** Nobody waits longer than this for one answer of the cloud. */
export const SESSION_STEP_BUDGET_MS = 12_000;

/** What the step answers, or the fallback when it fails or is late. A late step runs on to its end. */
export async function withinBudget<Answer, Fallback>(
  step: Promise<Answer>,
  fallback: Fallback,
): Promise<Answer | Fallback> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<Fallback>((resolve) => {
    timer = setTimeout(() => resolve(fallback), SESSION_STEP_BUDGET_MS);
  });
  return Promise.race([step, late])
    .catch(() => fallback)
    .finally(() => clearTimeout(timer));
}
